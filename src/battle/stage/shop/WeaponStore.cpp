/*
 * Links the weapon stores of a scene to the players who walk into them and to the scripts that run
 * the shop. At start a store collects the slots among its children and joins the manager's static
 * list, which it leaves when destroyed. Trigger events pass a filter by faction and layer, then
 * grant or remove the status effect and tell this device's player whether it can shop. Script
 * calls instead look up stores in the list and forward to their slots.
 */
#include "battle/stage/shop/WeaponStore.h"

#include "battle/data/GameLayer.h"
#include "battle/fighters/BodyLayer.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/room/InMatch.h"
#include "core/MessengerEvents.h"
#include "engine/base/Log.h"

namespace battle {

using Lockstep::Collision::ECollisionEvent;

void WeaponStoreNPC::Describe(engine::TypeBuilder<WeaponStoreNPC>& type) {
  using Self = WeaponStoreNPC;
  type.Base<Component>()
      .Fields<&Self::weaponStoreID, &Self::weaponStorePostionID, &Self::factionID, &Self::buffName,
              &Self::buffLevel>();
}

void WeaponStoreNPCManager::Describe(engine::TypeBuilder<WeaponStoreNPCManager>& type) {
  type.Base<Component>();
  type.StaticProperty("instance", [] { return instance.Get(); });
  type.Methods<&WeaponStoreNPCManager::AddWeaponstoreNPC>();
  type.StaticMethods<&GetWeaponStoreNPC, &GetWeaponslots, &HideOtherWeaponSlot, &ShowSelfBuyWeapon,
                     &RefreshSelfBuyWeapon, &RevertCoinNum, &ShowAllWeaponSlot>();
}

// ---- WeaponStoreNPC

void WeaponStoreNPC::OnStarted() {
  transform3D = GetComponent<VTTransform>();
  if (auto* const area = GetComponent<VTColliderProxy>()) {
    area->IsMoved(false);
    Listen(area->OnTriggerEvent, &WeaponStoreNPC::OnArea);
  }
  for (const engine::Transform* const child : GetTransform().GetChildren()) {
    if (auto* const slot = child->GetComponent<BuySelfWeapon>()) buySelfWeapons.emplace_back(slot);
  }
  // The manager sets `instance` when it is created, so it has to exist before a store starts. A
  // store without it still reacts to players, but no script search finds it.
  if (WeaponStoreNPCManager::instance) {
    WeaponStoreNPCManager::instance->AddWeaponstoreNPC(*this);
  } else {
    engine::Log::Error("{0} is needed for {1}", "WeaponStoreNPCManager", GetSceneObject().GetName());
  }
}

void WeaponStoreNPC::OnDestroyed() {
  // The list is static, so this needs no manager; a store that never joined removes nothing.
  std::erase(WeaponStoreNPCManager::weaponStoreNPCs, this);
}

void WeaponStoreNPC::OnArea(VTColliderProxy& other, ECollisionEvent type) {
  Player* const player = other.GetSceneObject().GetComponentInParent<Player>();
  // A store for faction 2 ignores players of faction 1, on entry as well as on exit.
  if (!player || (factionID != 0 && player->faction() != factionID)) return;
  const std::string_view layer = engine::Layers::GetName(GetLayerForAreas(*player, other));
  if (layer != GameLayer::Name::Player && layer != GameLayer::Name::SelfPlayer) return;
  if (type == ECollisionEvent::Enter) OnPlayerEnterWeaponStore(*player);
  if (type == ECollisionEvent::Exit) OnPlayerExitWeaponStore(*player);
}

void WeaponStoreNPC::OnPlayerEnterWeaponStore(Player& player) {
  // Only this device's player gets the message, while the effect below goes to each player let in.
  // Having no weapon is sent as id 0 with ammo 0.
  if (player.isSelf()) {
    const Weapon* const weapon = player.weapon.Get();
    core::Messenger::Broadcast(MessengerEvents::ON_SELF_CAN_WEAPONBOX_STORE, weaponStorePostionID,
                               weaponStoreID, weapon ? weapon->weaponID : 0, weapon ? weapon->ammo : 0);
  }
  if (buffName.empty()) return;
  player.AddBuff(buffName, buffLevel == 0 ? 1 : buffLevel, LFloat::zero, BuffType::PlayerSkillBuff,
                 &player.GetSceneObject(), {}, false);
}

void WeaponStoreNPC::OnPlayerExitWeaponStore(Player& player) {
  if (player.isSelf()) core::Messenger::Broadcast(MessengerEvents::ON_SELF_CANNOT_WEAPONBOX_STORE);
  if (!buffName.empty()) player.RemoveStatusEffect(buffName);
}

// ---- WeaponStoreNPCManager

namespace {

// The last enabled store that fits; null for none.
template <class Fits>
WeaponStoreNPC* FindLast(Fits&& fits) {
  const auto& stores = WeaponStoreNPCManager::weaponStoreNPCs;
  // Searches from the back, so of two matching stores the one that started later wins. A disabled
  // store is passed over and the search goes on to earlier ones.
  const auto found = std::find_if(stores.rbegin(), stores.rend(), [&](const auto& store) {
    return store && store->IsActiveAndEnabled() && fits(*store) && CanTakePart(store->GetSceneObject());
  });
  return found == stores.rend() ? nullptr : found->Get();
}

template <class Act>
void ForEachSlot(const WeaponStoreNPCManager::Slots& slots, Act&& act) {
  for (const auto& slot : slots) {
    if (slot) act(*slot);
  }
}

}  // namespace

WeaponStoreNPC* WeaponStoreNPCManager::GetWeaponStoreNPC(int32_t index) {
  return FindLast([=](const WeaponStoreNPC& store) { return store.weaponStorePostionID == index; });
}

WeaponStoreNPCManager::Slots WeaponStoreNPCManager::GetWeaponslots(int32_t faction) {
  // Compares exactly, unlike OnArea: a store with factionID 0 is found for faction 0 but not for
  // faction 1.
  const auto* const store = FindLast([=](const WeaponStoreNPC& one) { return one.factionID == faction; });
  return store ? store->buySelfWeapons : Slots();
}

void WeaponStoreNPCManager::HideOtherWeaponSlot(int32_t faction) {
  // Affects a single store, the last one with a different faction; factionID 0 counts as different
  // from faction 1.
  const auto* const store = FindLast([=](const WeaponStoreNPC& one) { return one.factionID != faction; });
  if (store) ForEachSlot(store->buySelfWeapons, [](BuySelfWeapon& slot) { slot.isHidden = true; });
}

void WeaponStoreNPCManager::ShowSelfBuyWeapon(int32_t faction) {
  const Slots slots = GetWeaponslots(faction);
  HideOtherWeaponSlot(faction);
  ForEachSlot(slots, [](BuySelfWeapon& slot) { slot.InitStoreSlotData(); });
}

void WeaponStoreNPCManager::RefreshSelfBuyWeapon(int32_t faction, int32_t weaponStoreSlotID, int32_t weaponID,
                                                 bool onclick) {
  ForEachSlot(GetWeaponslots(faction), [=](BuySelfWeapon& slot) {
    // Slots of the store that share an id are all refreshed.
    if (slot.weaponStoreSlotID == weaponStoreSlotID) slot.RefreshWeapon(weaponID, onclick);
  });
}

void WeaponStoreNPCManager::RevertCoinNum(int32_t playerID) {
  const Player* const player = Battlefield::current->GetPlayer(playerID);
  if (!player) return;
  // Covers all registered stores of the player's faction, even disabled ones, whereas the searches
  // above stop at one enabled store.
  for (const auto& store : weaponStoreNPCs) {
    if (!store || store->factionID != player->faction()) continue;
    ForEachSlot(store->buySelfWeapons, [](BuySelfWeapon& slot) { slot.RevertCoinNum(); });
  }
}

// Resets the flag that HideOtherWeaponSlot sets, in every registered store whatever its faction.
void WeaponStoreNPCManager::ShowAllWeaponSlot() {
  for (const auto& store : weaponStoreNPCs) {
    if (store) ForEachSlot(store->buySelfWeapons, [](BuySelfWeapon& slot) { slot.isHidden = false; });
  }
}

}  // namespace battle
