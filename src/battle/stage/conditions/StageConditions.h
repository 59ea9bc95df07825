// Conditions of stage nodes: time, chance, values of the match, food, events, HP.
#pragma once

#include <map>

#include "battle/combat/triggers/HeardEvent.h"
#include "battle/effects/Attributes.h"
#include "battle/room/Room.h"
#include "battle/stage/RoomCommandHandler.h"
#include "battle/stage/behaviors/RoomBehavior.h"

namespace battle {

// Holds while the match's time is in a range, which is endless if `maxTimeExclusive` is 0.
class RbcStageTime final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcStageTime>& type);
  LFloat minTimeInclusive;
  LFloat maxTimeExclusive;
  bool Evaluate() override;
};

// Holds by chance: draws a new random number at each evaluation.
class RbcRandomCondition final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcRandomCondition>& type);
  int32_t value = 0;  // roughly the chance in percent; 100 always passes
  bool Evaluate() override;
};

// Holds when the room's total boss value reaches `bossValue`, so without a value at once. Each killed monster
// adds its own value to the total, and scripts may add more.
class RbcBossValue final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcBossValue>& type);
  int32_t bossValue = 0;
  bool Evaluate() override;
};

// Holds when all food is eaten.
class RbcAllFoodEatedCompleted final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcAllFoodEatedCompleted>& type);
  bool isDrop = false;  // true: counts only food that killed monsters and players dropped
  bool Evaluate() override;
};

// Holds once the food has loaded: at least as many pieces as `foodSwawnerRoot` has places that spawn food.
class RbcFoodLoadingCompleted final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcFoodLoadingCompleted>& type);
  engine::Ref<engine::Transform> foodSwawnerRoot;  // parent of the places that spawn food
  bool Evaluate() override;
  void OnCreated() override;

 private:
  size_t points_ = 0;
  bool completed_ = false;
};

// Holds once the player has entered the scene.
class RbcEnterSceneCondition final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcEnterSceneCondition>& type) {
    type.Base<RoomBehaviorCondition>();
  }
  bool CanEvaluate() const override { return !Room::IsLoading(); }
  bool Evaluate() override;
};

// Holds once the battle has loaded.
class RbcLoadingCompleted final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcLoadingCompleted>& type) { type.Base<RoomBehaviorCondition>(); }
  bool CanEvaluate() const override { return !Room::IsLoading(); }
  bool Evaluate() override;
};

// Holds once a script or a state has sent the event.
class RbcListenEvent final : public RoomBehaviorCondition {
 public:
  static void Describe(engine::TypeBuilder<RbcListenEvent>& type);
  std::string eventID;
  bool Evaluate() override { return event_.IsHeard(); }
  void Clear() override { event_.Clear(); }
  void OnCreated() override { event_.Listen(*this, eventID); }

 private:
  HeardEvent event_;
};

// Holds if the current HP of any player who is no bot, or the HP just lost, compares with `value` as
// `compareType` requires.
class RbcSelfPlayerHP final : public RoomBehaviorCondition {
 public:
  enum class TargetType : int32_t { CurrentHP, ChangedHP };
  enum class ValueType : int32_t { Value, Rate };
  static void Describe(engine::TypeBuilder<RbcSelfPlayerHP>& type);
  TargetType targetType = TargetType::CurrentHP;
  CompareType compareType = CompareType::Equal;
  ValueType valueType = ValueType::Value;
  float value = 0;
  bool Evaluate() override;

 private:
  bool Test(const FightableCharacter& player);
  std::map<int32_t, int32_t> lastHP_;  // HP at the last evaluation, by network id
};

}  // namespace battle
