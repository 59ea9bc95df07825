// Chooses a monster's next action: after a random delay, each tick draws one by weight until the drawn action
// has a target in its range.
#pragma once

#include "battle/actors/Monster.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class MonsterActionTrigger final : public BaseTrigger {
 public:
  struct TargetFilter {
    enum class TargetType : int32_t { Opponent, Friend, Superior };
    static void Describe(engine::TypeBuilder<TargetFilter>& type);
    TargetType targetType = TargetType::Opponent;
    float distanceMin = 0;
    float distanceMax = 1;
  };
  struct Action {
    static void Describe(engine::TypeBuilder<Action>& type);
    float probability = 0;  // weight in the draw
    std::string stateName;
    TargetFilter targetFilter;
  };
  struct Strategy {
    static void Describe(engine::TypeBuilder<Strategy>& type);
    float delayMin = 0;  // seconds
    float delayMax = 0;
    std::vector<Action> actions;
  };
  static void Describe(engine::TypeBuilder<MonsterActionTrigger>& type);
  std::vector<Strategy> strategies = std::vector<Strategy>(1);  // index is the strategy level

  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;
  bool CanInvertResult() const override { return false; }
  bool ChangeToTransitionState(AIBehaviors& fsm) override;

 private:
  bool HasTarget(const TargetFilter& filter) const;
  engine::Ref<Monster> monster_;
  const Strategy* nextStrategy_ = nullptr;
  const Action* nextAction_ = nullptr;
  float delay_ = 0;
};

}  // namespace battle
