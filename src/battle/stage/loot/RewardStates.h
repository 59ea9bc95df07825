// States of a reward: it falls out, waits for its player, flies there and disappears. They step with the
// engine's fixed step, not with the tick.
#pragma once

#include "battle/stage/loot/LootState.h"
#include "battle/stage/loot/Reward.h"
#include "engine/LifeRef.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class RewardBaseState : public LootState {
 public:
  static void Describe(engine::TypeBuilder<RewardBaseState>& type);
  float duration = 1;  // seconds

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 protected:
  RewardBaseState() = default;
  engine::Ref<Reward> reward;
  float currentTime = 0;
};

// The state in which a reward falls out.
class RewardBornState final : public RewardBaseState {
 public:
  static void Describe(engine::TypeBuilder<RewardBornState>& type) { type.Base<RewardBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;

 private:
  LootArc arc_;
  float ground_ = 0;  // height where the monster stood
};

// The state in which a reward flies to its player.
class RewardPickingState final : public RewardBaseState {
 public:
  static void Describe(engine::TypeBuilder<RewardPickingState>& type) { type.Base<RewardBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;

 private:
  bool Fly(const Player& target);
  engine::Vector3 heightOffset_;
  float sqrPickingThreshold_ = 0;
  engine::LifeRef<Player> pickingTarget_;
  float moveTime_ = 0;
};

// The state in which a reward disappears, with visual effects on the player who got it.
class RewardDisappearState final : public RewardBaseState {
 public:
  static void Describe(engine::TypeBuilder<RewardDisappearState>& type);
  std::vector<BaseFX> stateFXsOnTarget;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;

 protected:
  bool clearOtherFXs() const override { return true; }
};

// Passes when a player has picked the reward.
class IsRewardPickedTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<IsRewardPickedTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

}  // namespace battle
