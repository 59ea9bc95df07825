/*
 * Answers one yes-or-no question about a fighter or about the `args` of a check.
 * `LogicCondition::Check` looks at `type` and hands over to one of the three nested conditions;
 * the settings of the other two are then ignored. Only the battle condition reads `args`, so the
 * others work when it is null.
 */
#include "battle/effects/LogicCondition.h"

#include "core/FixedPointFields.h"

namespace battle {

void ValueCondition::Describe(engine::TypeBuilder<ValueCondition>& type) {
  using Self = ValueCondition;
  type.Fields<&Self::valueType, &Self::compareType, &Self::targetRatio, &Self::checkEvenDying>();
}

void BuffCondition::Describe(engine::TypeBuilder<BuffCondition>& type) {
  type.Fields<&BuffCondition::type>();
}

void BattleCondition::Describe(engine::TypeBuilder<BattleCondition>& type) {
  type.Fields<&BattleCondition::type>();
}

void LogicCondition::Describe(engine::TypeBuilder<LogicCondition>& type) {
  using Self = LogicCondition;
  type.Fields<&Self::type, &Self::valueCondition, &Self::buffCondition, &Self::battleCondition>();
}

bool LogicCondition::Check(const FightableCharacter& character, const CheckArgs* args) const {
  switch (type) {
    case ConditionType::None:
      return true;
    case ConditionType::ValueCondition:
      return valueCondition.Check(character);
    case ConditionType::BuffCondition:
      return buffCondition.Check(character);
    case ConditionType::BattleCondition:
      return battleCondition.Check(args);
  }
  // Reached when `type` holds a number outside the enum, which then counts as not met.
  return false;
}

bool ValueCondition::Check(const FightableCharacter& character) const {
  if (character.curHP() <= 0 && !checkEvenDying) return false;
  const bool known = valueType == AttrName::HP || valueType == AttrName::SP;
  // Attributes other than HP and SP count as full: `targetRatio` is compared with 1. With 30 of
  // 120 HP the measured value is 0.25.
  const LFloat measured =
      known ? RatioOf(GetCurrent(character, valueType), GetMax(character, valueType)) : LFloat::one;
  return Compare(compareType, measured, targetRatio);
}

bool BuffCondition::Check(const FightableCharacter& character) const {
  if (type == Type::AnyDebuff) return character.ContainsDebuff();
  return type == Type::AnyBlockBuff && character.IsBlocked();
}

}  // namespace battle
