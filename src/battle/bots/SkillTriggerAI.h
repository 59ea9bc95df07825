// Uses attacks and skills for a player under AI control. Draws one action each time the player enters the
// trigger's state, with the probabilities for `strategyLevel`, which tells how well a bot plays.
#pragma once

#include "battle/combat/triggers/SkillTrigger.h"
#include "battle/data/SkillAIData.h"
#include "battle/data/SkillInitiativeData.h"

namespace battle {

class SkillTriggerAI final : public PlayerBaseTrigger {
 public:
  struct StrategyArgs {
    static void Describe(engine::TypeBuilder<StrategyArgs>& type);
    float dodgeProbability = 0.2f;
    float attackProbability = 0.4f;
    float skillProbability = 0.4f;
    bool attackByDefault = true;
    float dodgeDistance = 6;
    float skillMinSPRatio = 0;
    float skillMinSPRatioRange = 0;
  };
  struct StrategyByLevel {
    static void Describe(engine::TypeBuilder<StrategyByLevel>& type);
    int32_t strategyLevel = 0;
    StrategyArgs args;
  };
  static void Describe(engine::TypeBuilder<SkillTriggerAI>& type);
  std::vector<StrategyByLevel> strategies = std::vector<StrategyByLevel>(1);

  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;
  bool ChangeToTransitionState(AIBehaviors& fsm) override;

 private:
  enum class ActionType { None, Dodge, Attack, Skill };
  void ChooseStrategy();
  void ChooseAction();
  bool Allows(SkillTrigger::TransitionMask action) const;
  static bool CheckFrames(const SkillTrigger::Frames& frames, int32_t frame);
  const SkillAIData::DistanceInfo* GetDistance(const SkillAIData* data) const;
  const FightableCharacter* FindOpponent(float radius);
  bool TryAttack();
  bool TrySkill(int32_t frame);
  bool TryUpdateChangeToSkill(int32_t slot);

  engine::Ref<SkillTrigger> sklTrigger_;
  std::optional<StrategyArgs> nextStrategy_;
  ActionType nextAction_ = ActionType::None;
  float requiredSP_ = 0;
  SkillInitiativeData changeToSkill_;
  std::vector<FightableCharacter*> opponents_;  // reused to avoid allocations
};

}  // namespace battle
