// Triggers that test a character: HP, SP (spent on skills), status, followers, commands and hits.
#pragma once

#include "battle/combat/triggers/BaseTriggers.h"

namespace battle {

// Passes when the character's HP compares with `value` as `compareType` requires; 5000 is half of its full
// HP.
class CharacterHPTrigger final : public CharacterBaseTrigger, public ICharactertListener {
 public:
  enum class CompareType : int32_t { LessThan, LessThanOrEquals, GreaterThan, GreaterThanOrEquals, Equals };
  static void Describe(engine::TypeBuilder<CharacterHPTrigger>& type);
  LFloat value;
  bool valueAsPercentage = true;  // `value` is a part of the full HP
  CompareType compareType = CompareType::LessThanOrEquals;
  bool triggerOnce = false;  // enters its state only once after each spawn
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;
  void OnTaken() override { isTaken_ = true; }
  void OnReset() override { isTaken_ = false; }
  void Dump(engine::JsonObject& json) override;

 private:
  LFloat GetTarget() const;
  bool isTaken_ = false;
};

// Passes while the character has one of the statuses.
class CharacterStatusTrigger final : public CharacterBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<CharacterStatusTrigger>& type);
  CharacterStatusMask statusMask = CharacterStatusMask::None;
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes when the character's SP (spent on skills) is full, and spends it all on its state.
class CheckSPTrigger final : public CharacterBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<CheckSPTrigger>& type) { type.Base<CharacterBaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
  void OnTaken() override;
};

// Passes when the number of summoned fighters compares with `expectedCount` as `mode` requires.
class PuppetCountTrigger final : public CharacterBaseTrigger {
 public:
  enum class Mode : int32_t { Equals, LessThanOrEquals, GreaterThanOrEquals };
  static void Describe(engine::TypeBuilder<PuppetCountTrigger>& type);
  Mode mode = Mode::Equals;
  int32_t expectedCount = 0;
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes after the character's superior or a subordinate sent it `listeningCommand`, until the next reset.
class CharacterCommandTrigger final : public CharacterBaseTrigger {
 public:
  enum class ResetMode : int32_t { resetOnInit, resetOnUninit };
  static void Describe(engine::TypeBuilder<CharacterCommandTrigger>& type);
  std::string listeningCommand;
  ResetMode resetMode = ResetMode::resetOnInit;
  void Init(AIBehaviors& fsm) override;
  void Uninit(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors&) override { return triggered_; }

 private:
  void OnCommand(const std::string& command);
  bool triggered_ = false;
};

// Passes when the character has hit or was hit since the last test.
class FightingTrigger : public CharacterBaseTrigger {
 public:
  enum class ListenMode : int32_t { ListenAttacking, ListenAttacked, ListenAttackBoxTrigger };
  static void Describe(engine::TypeBuilder<FightingTrigger>& type);
  ListenMode listenMode = ListenMode::ListenAttacking;
  bool listenAnyAttackType = false;
  AttackType listenAttackType = AttackType::NormalAttack;
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;

 protected:
  void SetupListenTarget(AIBehaviors& fsm);
  engine::Ref<FightableCharacter> listenTarget;

 private:
  void OnFight(const FightContext&) { triggered_ = true; }
  void OnBoxTriggered(const AttackInfo& info);
  bool triggered_ = false;
  AttackType attackType_ = AttackType::NormalAttack;
};

// Never passes: characters stand on one plane and can't fall.
class FallTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<FallTrigger>& type) { type.Base<BaseTrigger>(); }
  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors&) override { return false; }
};

}  // namespace battle
