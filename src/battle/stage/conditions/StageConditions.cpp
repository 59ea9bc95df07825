/*
 * Answers yes-or-no questions about the match for stage nodes: its time, a random draw, the boss
 * value, the food left, loading progress and players' HP. Most conditions read the current state
 * of the battlefield or room afresh at each evaluation. Two carry state between evaluations: the
 * food loading condition stays true once it has held, and the HP condition remembers each player's
 * HP to work out the loss since last time.
 */
#include "battle/stage/conditions/StageConditions.h"

#include "battle/room/Room.h"
#include "battle/room/ports/LocalClient.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"

namespace battle {

// ---- Time, chance, values

bool RbcStageTime::Evaluate() {
  return Battlefield::current->IsStageTimeIn(minTimeInclusive, maxTimeExclusive);
}

void RbcStageTime::Describe(engine::TypeBuilder<RbcStageTime>& type) {
  type.Base<RoomBehaviorCondition>();
  type.Fields<&RbcStageTime::minTimeInclusive, &RbcStageTime::maxTimeExclusive>();
}

bool RbcRandomCondition::Evaluate() {
  const int32_t drawn = UtilEx::RandomRange(0, 100);
  // Equality passes: with `value` 30, a draw of 30 holds and a draw of 31 doesn't.
  return value >= drawn;
}

void RbcRandomCondition::Describe(engine::TypeBuilder<RbcRandomCondition>& type) {
  type.Base<RoomBehaviorCondition>().Fields<&RbcRandomCondition::value>();
}

bool RbcBossValue::Evaluate() {
  // Without a room the total counts as 0, so the condition then holds only if `bossValue` is 0 or
  // less.
  return (Room::current ? Room::current->totalBossValue : 0) >= bossValue;
}

void RbcBossValue::Describe(engine::TypeBuilder<RbcBossValue>& type) {
  type.Base<RoomBehaviorCondition>().Fields<&RbcBossValue::bossValue>();
}

// ---- Food

namespace {

size_t CountFoods(EFoodType type) {
  // Static to avoid allocations, as this runs in each tick.
  static std::vector<Pickup*> foods;
  foods.clear();
  Battlefield::current->GetFoods(static_cast<int32_t>(type), foods);
  return foods.size();
}

}  // namespace

bool RbcAllFoodEatedCompleted::Evaluate() {
  // Looks only at the present number, so it also holds while no food has been placed yet.
  return CountFoods(isDrop ? EFoodType::KillFood : EFoodType::Food) == 0;
}

void RbcAllFoodEatedCompleted::Describe(engine::TypeBuilder<RbcAllFoodEatedCompleted>& type) {
  type.Base<RoomBehaviorCondition>();
  type.Fields<&RbcAllFoodEatedCompleted::isDrop>();
}

void RbcFoodLoadingCompleted::OnCreated() {
  // Without a root `points_` stays 0, and the first evaluation holds even with no food.
  if (!foodSwawnerRoot) return;
  points_ = foodSwawnerRoot->GetSceneObject().GetComponentsInChildren<RoomCommandHandler>(true).size();
}

bool RbcFoodLoadingCompleted::Evaluate() {
  // The result is latched because eating food lowers the count again; later evaluations skip the
  // count.
  completed_ = completed_ || CountFoods(EFoodType::Food) >= points_;
  return completed_;
}

void RbcFoodLoadingCompleted::Describe(engine::TypeBuilder<RbcFoodLoadingCompleted>& type) {
  type.Base<RoomBehaviorCondition>();
  type.Fields<&RbcFoodLoadingCompleted::foodSwawnerRoot>();
}

// ---- Progress and events

bool RbcEnterSceneCondition::Evaluate() {
  // Online this holds as soon as it may be evaluated; only offline does the local client decide.
  return Room::IsOnline() || LocalClient::current->IsEnteredScene();
}

bool RbcLoadingCompleted::Evaluate() {
  return Battlefield::current->isLoadingCompleted();
}

void RbcListenEvent::Describe(engine::TypeBuilder<RbcListenEvent>& type) {
  type.Base<RoomBehaviorCondition>().Fields<&RbcListenEvent::eventID>();
}

// ---- HP

bool RbcSelfPlayerHP::Evaluate() {
  bool any = false;
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    // Test all players: `Test` stores each one's HP for the next evaluation.
    if (!player->IsRobot() && !player->isDead && Test(*player)) any = true;
  }
  return any;
}

bool RbcSelfPlayerHP::Test(const FightableCharacter& player) {
  const bool isRate = valueType == ValueType::Rate;
  if (targetType == TargetType::CurrentHP) {
    // A rate is a share of the maximum: with `maxHP` 2000 and `value` 0.25, the current HP is
    // compared with 500.
    const double wanted = isRate ? value * static_cast<float>(player.maxHP()) : value;
    return Compare(compareType, static_cast<double>(player.curHP()), wanted);
  }
  int32_t& last = lastHP_[player.networkID()];
  // A stored 0 means no earlier value, so the first loss is measured from full HP. With `maxHP`
  // 1000 and HP 900, then 850, the losses are 100 and 50.
  const int32_t source = last == 0 ? player.maxHP() : last;
  last = player.curHP();
  const int32_t lost = source - player.curHP();
  // Here a rate refers to the HP before the loss, not to the maximum: from 900 HP, a `value` of
  // 0.5 stands for 450.
  const double wanted = isRate ? static_cast<double>(source) * static_cast<double>(value) : value;
  // A gain in HP never holds, whatever `compareType` is. A loss of 0 is still compared.
  return lost >= 0 && Compare(compareType, static_cast<double>(lost), wanted);
}

void RbcSelfPlayerHP::Describe(engine::TypeBuilder<RbcSelfPlayerHP>& type) {
  using Self = RbcSelfPlayerHP;
  type.Base<RoomBehaviorCondition>()
      .Fields<&Self::targetType, &Self::compareType, &Self::valueType, &Self::value>();
}

}  // namespace battle
