// Conditions of status effects, on the battle event that happened, the values of a fighter, and the other
// effects on it.
#pragma once

#include "battle/data/PuppetCheckCondition.h"
#include "battle/effects/Attributes.h"
#include "battle/effects/LogicConditionBase.h"

namespace battle {

// Holds when the event passes all filters that are set. Without an `eventType` the condition always holds.
class LogicBattleEventCondition final : public LogicConditionBase {
 public:
  static void Describe(engine::TypeBuilder<LogicBattleEventCondition>& type);

  BattleEventFlag eventType = BattleEventFlag::None;
  ChangeStatus changeStatus = ChangeStatus::None;
  AttackFlag attackType{};
  int32_t attackSkillType = 0;  // 1 melee, 2 ranged
  StateFlag stateType = StateFlag::None;
  std::vector<std::string> selfStates;
  std::vector<std::string> selfPrevStates;
  std::vector<std::string> selfStatesExcepton;
  std::vector<std::string> selfPrevStatesException;
  std::vector<std::string> opponentStates;
  BuffFlag buffType = BuffFlag::None;
  std::vector<std::string> buffNames;
  PuppetCheckCondition puppetCondition;
  bool onlyCheckHPIncreased = false;

 protected:
  bool canInvertResult() const override { return false; }
  bool allowSpecifyCheckTarget() const override { return false; }
  BattleEventFlag OwnEvents() const override { return eventType; }
  bool Evaluate(FightableCharacter& character, const ConditionArgs& args) const override;
};

// Holds when an attribute of the fighter, such as its HP, compares with `value` as `compareType` requires.
class LogicAttrCondition final : public LogicConditionBase {
 public:
  enum class AttrValue : int32_t { Current, Max };
  static void Describe(engine::TypeBuilder<LogicAttrCondition>& type);

  CompareType compareType = CompareType::Equal;
  AttrName attrName = AttrName::HP;
  AttrValue attrValue = AttrValue::Current;
  AttrValueType valueType = AttrValueType::Ratio;
  LFloat value;
  bool checkEvenDying = false;

 protected:
  bool canInvertResult() const override { return false; }
  void Init(FightableCharacter& character) override;
  bool Evaluate(FightableCharacter& character, const ConditionArgs& args) const override;

 private:
  std::optional<LFloat> fromData_;  // threshold from the data of the effect's level
};

// Holds when the fighter has certain status effects.
class LogicBuffCondition final : public LogicConditionBase {
 public:
  enum class CheckType : int32_t {
    OwnsAnyDebuff,
    OwnsAnyBlockBuff,
    OwnsAnySpecifiedBuff,
    OwnsAllSpecifiedBuffs
  };
  static void Describe(engine::TypeBuilder<LogicBuffCondition>& type);

  CheckType checkType = CheckType::OwnsAnyDebuff;
  std::vector<std::string> specifiedBuffs;
  int32_t buffAccumulatedTimes = 0;
  CompareType compareType = CompareType::Equal;

 protected:
  bool Evaluate(FightableCharacter& character, const ConditionArgs& args) const override;
};

}  // namespace battle
