// Conditions that test which characters are near a stage node.
#pragma once

#include <map>

#include "battle/effects/Attributes.h"
#include "battle/stage/behaviors/RoomBehavior.h"
#include "battle/stage/conditions/AwaitedWaves.h"
#include "engine/LifeRef.h"

namespace battle {

// Holds when any or all characters of the kind `triggerType` are within `activeRadius` of this object.
class RbcRadius final : public RoomBehaviorCondition {
 public:
  // `RealPlayers` includes bots. `Self`, `Friends` and `Opponents` are tested for each player that a person
  // controls, on any device: the condition holds if it does for one of them.
  enum class TriggerType : int32_t { RealPlayers, Self, Friends, SelfAndFriends, Opponents, Any };
  enum class TriggerMode : int32_t { Any, All };
  static void Describe(engine::TypeBuilder<RbcRadius>& type);
  TriggerType triggerType = TriggerType::RealPlayers;
  TriggerMode triggerMode = TriggerMode::Any;
  float activeRadius = 0;
  bool Evaluate() override;
};

// Holds when the number of characters within `activeRadius` of this object, now or ever (`calculateType`),
// compares with `triggerCount` as `compareType` requires. `Opponents`, `Friends` and `Puppet` are counted for
// each player that a person controls: the condition holds if it does for one of them.
class RbcRadiusCount final : public RoomBehaviorCondition {
 public:
  enum class TriggerType : int32_t { Opponents, RealPlayers, Friends, Puppet, Any };
  // Counts fighters in the radius now, or all that have ever been there.
  enum class CalculateType : int32_t { RealTime, AccumulativeTotal };
  static void Describe(engine::TypeBuilder<RbcRadiusCount>& type);
  std::vector<engine::Ref<RoomCommandHandler>> handlers;
  TriggerType triggerType = TriggerType::Opponents;
  CalculateType calculateType = CalculateType::RealTime;
  CompareType compareType = CompareType::Equal;
  float activeRadius = 0;
  int32_t triggerCount = 0;

  bool Evaluate() override;
  void Clear() override { waves_.Clear(handlers); }

 private:
  using Counted = std::vector<engine::LifeRef<FightableCharacter>>;
  bool HoldsForAnybody();
  bool Holds(const std::vector<FightableCharacter*>& fighters, Counted& counted) const;

  AwaitedWaves waves_;
  // By the ID of the player whose opponents, friends or puppets are counted; 0 for the other types.
  std::map<int32_t, Counted> counted_;
};

}  // namespace battle
