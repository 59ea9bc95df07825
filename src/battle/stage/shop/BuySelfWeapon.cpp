/*
 * Runs one weapon slot of a shop for this device's own player. `InitStoreSlotData` copies the
 * slot's price and times, asks for a weapon by broadcast and starts a timer that asks again.
 * `RefreshWeapon` puts a weapon on show, either at once or, after a purchase, at a higher price
 * and after a pause. Contacts with the buy area are turned into broadcasts that make or withdraw
 * the offer. Models arrive through a callback, and `generation_` tells a current load from an
 * outdated one.
 */
#include "battle/stage/shop/BuySelfWeapon.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/DataTable.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "core/MessengerEvents.h"
#include "engine/Instantiate.h"
#include "engine/base/Convert.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

using core::Messenger;
using engine::Log;
using Lockstep::Collision::ECollisionEvent;

void StoreSlotData::Describe(engine::TypeBuilder<StoreSlotData>& type) {
  using Self = StoreSlotData;
  type.Properties<&Self::weaponStoreSlotID, &Self::weaponBuyCoin, &Self::buyUpRatio, &Self::refreshTime,
                  &Self::coolTime>();
}

void WeaponStoreSlotManager::Describe(engine::TypeBuilder<WeaponStoreSlotManager>& type) {
  type.StaticMethods<&InitWeaponStoreSlotData, &GetStoreSlotData>();
}

void BuySelfWeapon::Describe(engine::TypeBuilder<BuySelfWeapon>& type) {
  using Self = BuySelfWeapon;
  type.Base<Component>()
      .Fields<&Self::weaponStoreSlotID, &Self::coliderTransform3D, &Self::createWeaponRoot,
              &Self::refreshWeaponFX, &Self::buyWeaponFX, &Self::buyWeaponAudio>();
}

// ---- Prices

void StoreSlotData::From(const TableRow& row) {
  using Self = StoreSlotData;
  row.Read<&Self::weaponStoreSlotID, &Self::weaponBuyCoin, &Self::buyUpRatio, &Self::refreshTime,
           &Self::coolTime>(*this);
}

static DataTable<int32_t, StoreSlotData> storeSlotDataMap(
    "store slot", [](const StoreSlotData& row) { return row.weaponStoreSlotID; },
    "Duplicated StoreSlotData data for weaponStoreSlotID: [{0}]");

void WeaponStoreSlotManager::InitWeaponStoreSlotData(const engine::ScriptTable& lt) {
  storeSlotDataMap.Fill(lt);
}
const StoreSlotData* WeaponStoreSlotManager::GetStoreSlotData(int32_t weaponStoreSlotID) {
  const StoreSlotData* const found = storeSlotDataMap.Find(weaponStoreSlotID);
  if (!found) Log::Error("No data config for weaponStoreSlotID: [{0}]", weaponStoreSlotID);
  return found;
}
void WeaponStoreSlotManager::Clear() {
  storeSlotDataMap.Clear();
}

void BuySelfWeapon::RevertCoinNum() {
  // Takes back the price rises of earlier purchases.
  if (storeSlotData_) curCoinNum = storeSlotData_->weaponBuyCoin;
}

// ---- The buy area

void BuySelfWeapon::OnCreated() {
  auto* const area = coliderTransform3D ? coliderTransform3D->GetComponent<VTColliderProxy>() : nullptr;
  if (area) Listen(area->OnTriggerEvent, &BuySelfWeapon::OnArea);
}

void BuySelfWeapon::OnArea(VTColliderProxy& other, ECollisionEvent type) {
  if (other.GetSceneObject().GetLayer() != GameLayer::ID::SelfPlayer()) return;
  Player* const player = other.GetSceneObject().GetComponentInParent<Player>();
  if (!player) return;
  // Kept after the player has left the area, since `RefreshWeapon` plays the purchase sound on
  // this player.
  selfPlayer_ = player;
  // If `isHidden` turns true while the player stands inside, the next Stay event withdraws the
  // offer.
  const bool canBuy = type != ECollisionEvent::Exit && !isHidden;
  // `couldBuy` is the value before this event, so a withdrawal is broadcast once and not again
  // with further events.
  const bool couldBuy = std::exchange(canBuy_, canBuy);
  if (!canBuy) {
    if (couldBuy) Messenger::Broadcast(MessengerEvents::ON_SELF_CANNOT_BUY_WEAPON);
    return;
  }
  // Stay events are passed on only if the offer is new. A purchase sets the weapon's id to 0 and
  // the restocked model sets it again, so even the same weapon counts as new after a Stay event in
  // between.
  if (type == ECollisionEvent::Stay && couldBuy && curWeaponID == lastWeaponID_) return;
  lastWeaponID_ = curWeaponID;
  Messenger::Broadcast(MessengerEvents::ON_SELF_CAN_BUY_WEAPON, weaponStoreSlotID, curWeaponID, curCoinNum);
}

// ---- Offer

constexpr const char* kRefresh = "Refresh";
// The routines have names so that each can be stopped without the other.
constexpr const char* kRestock = "Restock";

void BuySelfWeapon::InitStoreSlotData() {
  // The old routine reads `storeSlotData_`, which may become empty below, so it has to end first.
  StopRoutine(kRefresh);
  const StoreSlotData* const data = WeaponStoreSlotManager::GetStoreSlotData(weaponStoreSlotID);
  // A copy keeps the slot independent of the table, which can be cleared or filled again.
  storeSlotData_ = data ? std::optional(*data) : std::nullopt;
  if (!storeSlotData_) return;
  RevertCoinNum();
  ShowWeapon();
  StartRoutine(Refresh(), kRefresh);
}

void BuySelfWeapon::ShowWeapon() const {
  Messenger::Broadcast(MessengerEvents::ON_SELF_SHOW_BUY_WEAPON, weaponStoreSlotID);
}

engine::Routine BuySelfWeapon::Refresh() {
  // With a time of 0 or less the slot doesn't ask for another weapon by itself.
  if (storeSlotData_->refreshTime <= 0) co_return;
  while (true) {
    co_await engine::NextFixedStep();
    // The timer is a member because `RefreshWeapon` and `Show` reset it, which gives a newly shown
    // weapon the full time.
    timer_ += engine::Service<engine::World>().GetTime().fixedDelta;
    if (timer_ <= static_cast<float>(storeSlotData_->refreshTime)) continue;
    timer_ = 0;
    ShowWeapon();
  }
}

void BuySelfWeapon::RefreshWeapon(int32_t weaponID, bool onclick) {
  // The slot has no weapon to offer until the callback in `Show` sets the id.
  curWeaponID = 0;
  const WeaponData* const weapon = WeaponDataManager::GetWeaponData(weaponID);
  if (!weapon) return Log::Error("Cannot find the config for weapon [{0}]", weaponID);
  timer_ = 0;
  Clear();
  // A restock still waiting from an earlier purchase would later replace the weapon that is shown
  // now.
  StopRoutine(kRestock);
  // Without a click this is just a new offer, and the price stays.
  if (!onclick) return Show(*weapon);
  if (selfPlayer_) StateComponent::PlayAudioOnce(selfPlayer_->GetSceneObject(), {&buyWeaponAudio, 1});
  if (!storeSlotData_) return;
  // Clamp to the largest int32_t, or a high price would wrap and fall.
  const float price = (storeSlotData_->buyUpRatio + 1) * static_cast<float>(curCoinNum);
  constexpr auto kHighest = std::numeric_limits<int32_t>::max();
  // With a ratio of 0.5, a price of 100 rises to 150 and then to 225. As a float the limit is
  // rounded up to 2147483648, so `>=` also catches the first value that no longer fits.
  curCoinNum = price >= static_cast<float>(kHighest) ? kHighest : engine::RoundToInt32(price);
  StartRoutine(Restock(weaponID), kRestock);
}

engine::Routine BuySelfWeapon::Restock(int32_t weaponID) {
  PlayFX(buyWeaponFX);
  co_await engine::Seconds(static_cast<float>(storeSlotData_->coolTime));
  // Ends the purchase effect even if the weapon isn't found below.
  PlayFX({});
  const WeaponData* const weapon = WeaponDataManager::GetWeaponData(weaponID);
  if (weapon) Show(*weapon);
}

// ---- Display

void BuySelfWeapon::Clear() {
  // Models that are still loading are ignored from now on.
  ++generation_;
  if (!createWeaponRoot) return;
  // Relies on `Destroy` taking the child out of its parent at once; otherwise the count wouldn't
  // fall and the loop wouldn't end.
  while (createWeaponRoot->GetChildCount() > 0) {
    engine::Service<engine::World>().Destroy(createWeaponRoot->GetChild(0).GetSceneObject());
  }
}

// Doesn't use the pool of dropped weapons, which must be the same on all clients.
void BuySelfWeapon::Show(const WeaponData& weapon) {
  timer_ = 0;
  PlayFX(refreshWeaponFX);
  // Must come before the load, whose callback captures the `generation_` that is raised here.
  Clear();
  if (!VTPackSystem::ResourceManager::isValid()) return;
  VTPackSystem::ResourceManager::Instance->LoadEquipment(
      weapon.dropPrefab,
      [self = engine::Ref(this), show = generation_, id = weapon.weaponID](engine::SceneObject* original) {
        // By now this component may be gone or the slot cleared. If two weapons are shown in quick
        // succession, the first callback finds a higher `generation_` and leaves the slot to the
        // second.
        if (!original || !self || self->generation_ != show || !self->createWeaponRoot) return;
        // The model must not use up an id of simulated objects, as each device shows other models.
        const int32_t nextID = battleValues.globalObjID;
        engine::SceneObject& model = engine::Instantiate(*original);
        battleValues.globalObjID = nextID;
        model.GetTransform().SetParent(self->createWeaponRoot.Get());
        model.GetTransform().SetLocalPosition({});
        model.SetTag(original->GetTag());
        // From here on, contacts in the area can offer the weapon, as its model is in place.
        self->curWeaponID = id;
      });
}

void BuySelfWeapon::PlayFX(const BaseFX& fx) {
  // The running effect has to be stopped before `playingFX_` is overwritten, as it is the only
  // record of it here.
  StateComponent::StopFX(std::span<BaseFX>(&playingFX_, 1));
  playingFX_ = fx;
  if (!fx.IsValid() || !coliderTransform3D) return;
  StateComponent::PlayFX(coliderTransform3D->GetSceneObject(), std::span<BaseFX>(&playingFX_, 1));
}

}  // namespace battle
