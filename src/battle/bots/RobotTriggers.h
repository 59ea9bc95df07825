// Triggers of bots: an opponent, food, weapon or friend within reach; the opponent in range and in sight.
#pragma once

#include "battle/bots/RobotAI.h"
#include "battle/combat/triggers/BaseTriggers.h"
#include "battle/combat/triggers/DistanceToTargetTrigger.h"
#include "engine/LifeRef.h"

namespace battle {

// Base of triggers that test the opponent that the bot targets.
class RobotAimTrigger : public PlayerBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotAimTrigger>& type);
  bool checkWall = true;
  void Init(AIBehaviors& fsm) override;
  bool CanInvertResult() const override { return true; }

 protected:
  RobotAimTrigger() = default;
  // The targeted opponent; null without one, for a player that is no bot, and while `Player::locked` is true.
  FightableCharacter* GetTarget() const;
  bool IsInRange(const FightableCharacter& target, LFloat distance) const;
  bool IsWallBetween(const FightableCharacter& target) const;
  engine::Ref<RobotAI> robotAI;
};

// Passes when the opponent is as near as the bot's next attack or skill needs.
class RobotAttackDistanceTrigger final : public RobotAimTrigger {
 public:
  enum class CheckAttackType : int32_t { Normal, Skill };
  static void Describe(engine::TypeBuilder<RobotAttackDistanceTrigger>& type);
  CheckAttackType checkAttackType = CheckAttackType::Normal;
  LFloat distancePlusOrMinus;

  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;

 private:
  void RefreshDistance();
  LFloat checkDistance_;
};

// Casts the bot's character skill when its rage is full and the opponent is in range. After a cast the
// trigger doesn't pass, as a transition would end the skill.
class RobotCharacterSkillTrigger final : public RobotAimTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotCharacterSkillTrigger>& type) {
    type.Base<RobotAimTrigger>();
  }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes when the bot can give itself the status effect `secretBuff` near an opponent, and does so.
class RobotSecretSkillTrigger final : public RobotAimTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotSecretSkillTrigger>& type) { type.Base<RobotAimTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes while the bot holds a weapon.
class RobotHasWeaponTrigger final : public PlayerBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotHasWeaponTrigger>& type) { type.Base<PlayerBaseTrigger>(); }
  bool Evaluate(AIBehaviors&) override { return player && player->hasWeapon(); }
  bool CanInvertResult() const override { return true; }
};

// ---- Searches

class RobotFindTrigger : public DistanceToTargetTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotFindTrigger>& type) { type.Base<DistanceToTargetTrigger>(); }
  void Init(AIBehaviors& fsm) override;

 protected:
  RobotFindTrigger() = default;
  bool Wants(const Pickup& pickup) const override { return !robotAI || robotAI->CanGet(pickup); }
  engine::Ref<RobotAI> robotAI;
};

// Passes when food is within reach, and makes it the bot's target.
class RobotFindFoodTrigger final : public RobotFindTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotFindFoodTrigger>& type) { type.Base<RobotFindTrigger>(); }
  void Init(AIBehaviors& fsm) override;

 protected:
  void TrySetCharacterTarget() override;
};

// Passes when a weapon lies within reach, and makes it the bot's target.
class RobotFindWeaponTrigger final : public RobotFindTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotFindWeaponTrigger>& type) { type.Base<RobotFindTrigger>(); }
  void Init(AIBehaviors& fsm) override;

 protected:
  void TrySetCharacterTarget() override;
};

// Passes when a friend is within reach, and makes it the bot's target.
class RobotFindFriendTrigger final : public RobotFindTrigger {
 public:
  static void Describe(engine::TypeBuilder<RobotFindFriendTrigger>& type) { type.Base<RobotFindTrigger>(); }
  void Init(AIBehaviors& fsm) override;

 protected:
  void TrySetCharacterTarget() override;
};

// Makes an opponent within reach the bot's target, and passes if `compareValueInfos` allow its level and HP.
class RobotFindOppoTrigger final : public RobotFindTrigger {
 public:
  enum class OppoType : int32_t { AllOppo, Monster, RealPlayer, FriendAttackingTarget, Devils };
  enum class CompareValueType : int32_t { Level, Hp };
  enum class ValueCompareType : int32_t {
    LessThan,
    LessThanOrEquals,
    GreaterThan,
    GreaterThanOrEquals,
    Equals,
    BetweenInclusive,
    BetweenInclusiveLeft
  };
  // Compares a difference with designers' limits: the bot's level or HP minus the opponent's.
  struct CompareValueInfo {
    static void Describe(engine::TypeBuilder<CompareValueInfo>& type);
    CompareValueType compareValueType = CompareValueType::Level;
    ValueCompareType valueCompareType = ValueCompareType::LessThan;
    LFloat compareValue;
    LFloat betweenMinValue;
    LFloat betweenMaxValue;
    bool valueAsPercentage = false;  // for HP: the limits are fractions of the bot's maximum HP
  };
  static void Describe(engine::TypeBuilder<RobotFindOppoTrigger>& type);
  OppoType oppoType = OppoType::AllOppo;
  std::vector<CompareValueInfo> compareValueInfos;

  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;

 protected:
  void GetOpponents(FactionManager::Fighters& targets, bool onlyGetMonster) override;
  void GetRealPlayerTargets(FactionManager::Fighters& targets) override;

 private:
  bool IsRejected(FightableCharacter& candidate);
  bool CompareValues() const;
  // The bot's friends. Found again after each entry into a state.
  std::vector<engine::LifeRef<FightableCharacter>> friends_;
};

}  // namespace battle
