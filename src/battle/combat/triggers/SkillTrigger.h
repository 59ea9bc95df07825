// Turns a player's keys into states: a skill, an attack from a run, an attack, running, standing. Each of
// these may begin only in certain frames of the current animation, which designers set.
#pragma once

#include "battle/combat/triggers/BaseTriggers.h"
#include "battle/data/SkillInitiativeData.h"

namespace battle {

class SkillTrigger final : public PlayerBaseTrigger {
 public:
  struct FrameScope {
    static void Describe(engine::TypeBuilder<FrameScope>& type);
    int32_t minFrame = 0;
    int32_t maxFrame = 0;  // 0 for the animation's end
    float minTime = 0;
    float maxTime = 0;
    bool useTime = false;  // true: the range is in seconds, and SkillTrigger begins no action in it
    engine::Ref<BaseState> transitionState;
    bool triggered = false;  // if false, SkillTrigger begins no action from `minFrame` to `maxFrame`
  };
  // Casts `toSkillID` in place of the equipped `fromSkillID`.
  struct SkillTransform {
    static void Describe(engine::TypeBuilder<SkillTransform>& type);
    int32_t fromSkillID = 0;
    int32_t toSkillID = 0;
  };
  enum class TransitionMask : int32_t {
    None = 0,
    Dodge = 1,
    Attack = 2,
    Skill = 4,
    HeavyAttack = 8,
    Fire = 16,
    Run = 32,
    RunAttack = 64,
    Idle = 128
  };
  enum class SkillMask : int32_t { None = 0, InvincibleSkill = 1 };
  enum class AttackStateID : int32_t { Attack01 = 1, Attack02, Attack03, Attack04, Attack05, Attack06 };
  using Frames = std::vector<FrameScope>;

  static void Describe(engine::TypeBuilder<SkillTrigger>& type);

  Frames idleFrames;
  Frames dodgeFrames;
  Frames runFrames;
  Frames attackFrames;
  Frames skillFrames;
  Frames furySkillFrames;
  Frames assitSkillFrames;
  Frames runAttackFrames;
  Frames heavyFrames;
  Frames fireFrames;
  AttackStateID attackState = AttackStateID::Attack01;
  SkillMask limitedSkillMask = SkillMask::None;
  TransitionMask transitionMask = TransitionMask::None;
  std::vector<SkillTransform> skillTransfroms;
  engine::Ref<BaseState> attackTransitionState;  // entered in place of the attack's own state; may be null

  SkillInitiativeData attackSkillData;
  SkillInitiativeData runAttackSkillData;
  std::string runStateName = "Run";
  std::string idleStateName = "Idle";

  void Init(AIBehaviors& fsm) override;
  // With sub-triggers also true if only a key was released: they decide whether its tap is for this trigger.
  bool Evaluate(AIBehaviors& fsm) override;
  bool OnSubTriggersTested(bool passed) override;
  void OnTaken() override;
  bool ChangeToTransitionState(AIBehaviors& fsm) override {
    return ChangeToTransitionState(fsm, changeToSkill_);
  }
  void DumpBuffer(std::string& text) const override;

  // These three are also called by SkillTriggerAI, which chooses the skill for players under AI control.
  bool IsSkillCastable(const SkillInitiativeData& data) const;
  bool TransfromSkill(SkillInitiativeData& skill) const;
  bool ChangeToTransitionState(AIBehaviors& fsm, const SkillInitiativeData& data);

 private:
  // Result of a `Try` function: an action was chosen, none will be, or the next `Try` function is called.
  enum class Choice { Chosen, Ended, Next };

  Choice TryGetChangeToSkill(AIBehaviors& fsm);
  Choice TrySkill(int32_t frame);
  Choice TryRunAttack(const AIBehaviors& fsm, int32_t frame);
  Choice TryAttack(AIBehaviors& fsm, int32_t frame);
  Choice TryRun(const AIBehaviors& fsm, int32_t frame);
  Choice TryIdle(const AIBehaviors& fsm, int32_t frame);
  bool IsCoolingDown(const AIBehaviors& fsm, const SkillInitiativeData& attack) const;
  // Whether `data` is the equipped skill or replaces it.
  bool IsOwnSkill(const SkillInitiativeData& data) const;
  // Enters `firstState_` if it is available, else the skill's state. Returns false if neither was
  // entered.
  bool EnterStateOf(AIBehaviors& fsm, const SkillInitiativeData& data);
  // Whether `limitedSkillMask` allows the skill.
  bool IsInMask(const SkillInitiativeData& data) const;
  bool CheckCanAttack(bool& keyUp);
  bool CanAttackOnRelease() const;
  void CheckWeaponSkills(bool isInit);
  bool ReadOwnAttack();
  // `equipment` is null for a player whose hands are empty or who is a mount.
  void ResetAttackSkillData(const EquipObj* equipment);
  BaseState* GetAttackTransitionState() const;
  // Ends the tap of a released key. With sub-triggers only if one of them holds.
  void EndTap(BattleKeyType key);
  void Choose(const std::string& stateName);
  static bool CheckFrames(const Frames& frames, int32_t frame);
  static void TriggerAttackFrames(Frames& frames, int32_t frame);
  static void ResetFrames(Frames& frames, bool triggered);

  SkillInitiativeData changeToSkill_;
  bool hasChosen_ = false;                 // whether the last evaluation has chosen an action that can begin
  bool attacks_ = false;                   // whether that action is an attack
  std::optional<BattleKeyType> endedTap_;  // the key whose tap ends if a sub-trigger holds
  engine::Ref<BaseState> firstState_;      // entered in place of the state of `changeToSkill_`; may be null
  // For desync dumps: how far the last evaluation came.
  int32_t checkStep_ = 0;
  int32_t checkCanAttackStep_ = 0;
};
constexpr bool IsFlags(SkillTrigger::TransitionMask) {
  return true;
}
constexpr bool IsFlags(SkillTrigger::SkillMask) {
  return true;
}
void DescribeType(engine::TypeBuilder<SkillTrigger::AttackStateID>& type);

}  // namespace battle
