/*
 * Runs food on the ground from its set-up to its return to the pool. Ordinary food picks the
 * nearest player in reach, flies there and is eaten on arrival. A rune stays in place and counts
 * the time that one player remains within its radius, showing the progress with discs and a line.
 * Both ways end in EatFood, which gives the effects and then releases the food. OnTested collects
 * figures of the player search for DumpBuffer.
 */
#include "battle/pickups/Food.h"

#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/MessengerEvents.h"
#include "core/SceneOperations.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void Food::Describe(engine::TypeBuilder<Food>& type) {
  type.Base<FlyingPickup>().Fields<&Food::continueTime>();
}

void Food::OnCreated() {
  FlyingPickup::OnCreated();
  timeRange_ = CommonExtern::FindChild(&GetSceneObject(), "TimeRange");
  pickRange_ = CommonExtern::FindChild(&GetSceneObject(), "PickRange");
  for (engine::Renderer* const renderer : GetSceneObject().GetComponentsInChildren<engine::Renderer>(true)) {
    renderer->castShadows = false;
  }
}

// ---- Set-up

void Food::Init(PartRef<FoodSource> foodSpawner, const FoodSpawnInfo& spawnInfo) {
  // Unlike the other two ways of set-up, this one leaves the position alone.
  spawner_ = foodSpawner;
  Init(spawnInfo);
}

void Food::Init(Character* dropping, const FoodSpawnInfo& spawnInfo) {
  isDropItem = true;
  dropCha = dropping;
  Init(spawnInfo);
  // Has to follow Init: both draw random numbers, and clients agree only if they draw them in the
  // same order.
  SetBornPosition();
}

void Food::InitOnRuneDrop(const FoodSpawnInfo& spawnInfo) {
  Init(spawnInfo);
  SetBornPosition();
}

void Food::Init(const FoodSpawnInfo& spawnInfo) {
  BeginFlight();
  spawnerInfo = spawnInfo;
  foodID = spawnInfo.foodID;
  const FoodData* const data = FoodDataManager::GetFoodData(foodID);
  // Needed before AddFood, which files by type. Food without data gets None and is therefore not
  // listed in the room.
  foodType = data ? data->foodType : EFoodType::None;
  if (data && data->foodPickRadius > LFloat::zero) detectionRadius = data->foodPickRadius;
  if (foodType == EFoodType::FoodRune) {
    ShowDisc(pickRange_.Get(), false, LFloat::zero);
    ShowDisc(timeRange_.Get(), false, LFloat::zero);
    // The object comes from a pool and may already have a line from an earlier use.
    lr_ = &GetSceneObject().GetOrAddComponent<engine::LineRenderer>();
    lr_->SetEnabled(false);
  }
  Battlefield::current->AddFood(*this);
}

// ---- Each tick

void Food::OnFixedUpdate() {
  // Cleared even while the food falls, so that a dump never shows the radii of an earlier tick's
  // search.
  resRadisList_.clear();
  // A crown falls whether or not a character dropped it.
  if ((isDropItem || foodType == EFoodType::Crown) && IsFalling()) return Fall();
  FlyingPickup::OnFixedUpdate();
  const FoodData* const data = FoodDataManager::GetFoodData(foodID);
  if (!data || isRelease) return;
  if (foodType == EFoodType::FoodRune) {
    UpdateRune(*data);
  } else if (foodType != EFoodType::None) {
    UpdateFood();
  }
}

void Food::UpdateFood() {
  foodTime_ += kTick;
  // The clock also runs during the flight, so food can disappear before it arrives.
  if (continueTime > 0 && foodTime_ >= LFloat(continueTime)) return Release();
  // Choosing a player takes up this tick; the flight begins with the next one.
  if (!isPlayerDetected) {
    pickingTarget = GetInTriggerPlayer(detectionRadius, true);
    isPlayerDetected = static_cast<bool>(pickingTarget);
    return;
  }
  // The player's object is gone: the food disappears uneaten. A player who is merely dead is
  // replaced by another instead.
  if (!pickingTarget) return Release();
  if (pickingTarget->isDead) {
    // Fly to somebody else, from the next tick on.
    pickingTarget = nullptr;
    isPlayerDetected = false;
    return;
  }
  if (!Fly(*pickingTarget)) return;
  if (!isPicked) EatFood(*pickingTarget);
  pickingTarget = nullptr;
  isPicked = true;
  isPlayerDetected = false;
}

// ---- Runes

void Food::UpdateRune(const FoodData& data) {
  // Once captured, isPlayerDetected stops both steps. Until then a new capturer is sought only
  // when the present one no longer qualifies.
  if (!isPlayerDetected && !GoOnCapturing(data)) ChooseCapturer();
}

bool Food::GoOnCapturing(const FoodData& data) {
  Player* const player = playerID_ != 0 ? Battlefield::current->GetPlayer(playerID_) : nullptr;
  LFloat sqrDistance;
  // The capturer keeps the rune even if somebody else comes nearer. The plain detectionRadius is
  // used here as in ChooseCapturer; with different radii a player at the edge could be chosen and
  // lost again in turn.
  if (!player || player->isDead ||
      !IsInCircle(transform3D()->position(), player, detectionRadius, sqrDistance)) {
    return false;
  }
  currentTime_ += kTick;
  if (currentTime_ >= data.runeCDTime) {
    currentTime_ = data.runeCDTime;
    isPlayerDetected = true;
    ShowDisc(pickRange_.Get(), false, LFloat::zero);
    EatFood(*player);
    // EatFood has normally released the rune by now; drawing further would show the discs and the
    // line on a pooled object.
    if (isRelease) return true;
  }
  // A capture time of 0 would divide by zero. After 1 of 4 seconds, with radius 2, the part is
  // 0.25 and the disc is 1 wide; at the end it is 4 wide, like the outer disc.
  const LFloat part = data.runeCDTime == LFloat::zero ? LFloat::zero : currentTime_ / data.runeCDTime;
  ShowDisc(timeRange_.Get(), true, part * LFloat::two * detectionRadius);
  DrawLine(player);
  return true;
}

void Food::ChooseCapturer() {
  ShowDisc(pickRange_.Get(), false, LFloat::zero);
  ShowDisc(timeRange_.Get(), false, LFloat::zero);
  DrawLine(nullptr);
  const Player* const player = GetInTriggerPlayer(detectionRadius, false);
  playerID_ = player ? player->playerID() : 0;
  if (!player) return;
  // Progress is not kept: a player who leaves and comes back starts from zero.
  currentTime_ = LFloat::zero;
  ShowDisc(timeRange_.Get(), true, LFloat::zero);
  ShowDisc(pickRange_.Get(), true, LFloat::two * detectionRadius);
  DrawLine(player);
}

void Food::ShowDisc(engine::SceneObject* disc, bool shown, LFloat diameter) {
  if (!disc) return;
  disc->SetActive(shown);
  if (!shown) return;
  // Divides by the parent's scale so that the disc has the wanted width in the world: width 4
  // under a parent of scale 2 gives a local scale of 2.
  const engine::Transform* const parent = disc->GetTransform().GetParent();
  const engine::Vector3 scale = parent ? parent->GetLossyScale() : engine::Vector3::One();
  const float width = diameter.ToFloat();
  disc->GetTransform().SetLocalScale({width / scale.x, 1 / scale.y, width / scale.z});
}

void Food::DrawLine(const Player* player) {
  // Only runes get a line in Init.
  if (!lr_) return;
  lr_->SetEnabled(player != nullptr);
  if (player) lr_->positions = {transform3D()->FloatPosition(), player->SimulatedPosition()};
}

// ---- Eating

void Food::OnReceiveCustomRoomMessage(int32_t eaterID, int32_t netID) {
  if (netID != GetNetWorkID()) return;
  // The food is gone even if its eater has left the battle.
  if (Player* const player = Battlefield::current->GetPlayer(eaterID)) {
    const FoodData* const data = FoodDataManager::GetFoodData(foodID);
    // Returns without releasing, so food with missing data stays if its eater is present.
    if (!data) return engine::Log::Error("No Food data  [{0}]", foodID);
    // Must precede Release, which clears the network ID that the message in Give carries.
    Give(*player, *data);
  }
  Release();
}

void Food::Give(Player& player, const FoodData& data) {
  const int32_t eaterID = player.playerID();
  player.OnEatFood(*transform3D(), foodID);
  player.ChangeRageValue(GetRageVale(foodID));
  core::Messenger::Broadcast(MessengerEvents::ON_CREATURE_EAT_FOOD, eaterID, GetNetWorkID(), foodID);
  for (const std::string& effect : data.effectIDs) {
    player.AddBuff(effect, player.GetBuffLevel(), LFloat::zero, BuffType::FoodBuff, &GetSceneObject(), {},
                   true);
  }
}

int32_t Food::GetRageVale(int32_t foodID) {
  int32_t found = 0;
  if (!GameGlobalSettings::Instance) return found;
  for (const auto& entry : GameGlobalSettings::Instance->rageValueOptions.foodRageValues) {
    // The last matching entry wins: with 10 and then 20 listed for one food, the result is 20.
    // Food that isn't listed gives 0.
    if (entry.foodID == foodID) found = entry.rageValue;
  }
  return found;
}

void Food::Release() {
  if (isRelease) return;
  foodTime_ = LFloat::zero;
  Battlefield::current->RemoveFood(*this);
  spawnerInfo.networkID = 0;
  // Detached before the food enters the pool, so that it keeps no link to its old spawner and the
  // spawner is told once.
  const PartRef<FoodSource> source = std::exchange(spawner_, {});
  Leave(PoolKey::FOOD);
  // Comes last, so the spawner sees food that has left the room's lists and has network ID 0.
  if (source) source.Get()->OnFoodGone(*this);
}

// ---- Dumps

void Food::OnTested(const Player& player, LFloat radius, LFloat sqrDistance) {
  // Holds the squared distance of the player tested last, not the smallest one.
  minddd_ = sqrDistance;
  if (foodType == EFoodType::FoodRune) return;
  resRadi_ = radius;
  resRadisList_.push_back(player.GetAdjustedFoodPickRadius(LFloat::zero));
}

void Food::DumpBuffer(std::string& text) {
  using engine::Format;
  // Lengths are written as raw values, which show differences between clients that rounding could
  // hide.
  text += Format("id:{0} ", GetNetWorkID());
  FlyingPickup::DumpBuffer(text);
  text += Format("dRadius:{0} isPlayerDetected:{1} ", detectionRadius.RawValue(), isPlayerDetected);
  text += Format("dRadius:{0} isPlayerDetected:{1} minddd: {2}", detectionRadius.RawValue(), isPlayerDetected,
                 minddd_.RawValue());
  text += Format("resRadi:{0} ", resRadi_.RawValue());
  for (const LFloat radius : resRadisList_) text += Format("resRadiRes:{0} ", radius.RawValue());
  if (pickingTarget) text += Format("pick:{0} ", pickingTarget->GetSceneObject().GetName());
}

}  // namespace battle
