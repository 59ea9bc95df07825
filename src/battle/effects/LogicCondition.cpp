#include "battle/effects/LogicCondition.h"

#include "core/FixedPointFields.h"

namespace battle {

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
  return false;
}

bool ValueCondition::Check(const FightableCharacter& character) const {
  if (character.curHP() <= 0 && !checkEvenDying) return false;
  const bool known = valueType == AttrName::HP || valueType == AttrName::SP;
  const LFloat measured =
      known ? RatioOf(GetCurrent(character, valueType), GetMax(character, valueType)) : LFloat::one;
  return Compare(compareType, measured, targetRatio);
}

bool BuffCondition::Check(const FightableCharacter& character) const {
  if (type == Type::AnyDebuff) return character.ContainsDebuff();
  return type == Type::AnyBlockBuff && character.IsBlocked();
}

void DescribeType(engine::TypeBuilder<BuffCondition::Type>& type) {
  using T = BuffCondition::Type;
  type.Name("BuffCondition.Type").Enumerator("AnyDebuff", T::AnyDebuff);
  type.Enumerator("AnyBlockBuff", T::AnyBlockBuff);
}

void DescribeType(engine::TypeBuilder<BattleCondition::Type>& type) {
  type.Name("BattleCondition.Type").Enumerator("OnParried", BattleCondition::Type::OnParried);
}

void DescribeType(engine::TypeBuilder<LogicCondition::ConditionType>& type) {
  using C = LogicCondition::ConditionType;
  type.Name("LogicCondition.ConditionType").Enumerator("None", C::None);
  type.Enumerator("ValueCondition", C::ValueCondition).Enumerator("BuffCondition", C::BuffCondition);
  type.Enumerator("BattleCondition", C::BattleCondition);
}

void ValueCondition::Describe(engine::TypeBuilder<ValueCondition>& type) {
  using Self = ValueCondition;
  type.Name("ValueCondition")
      .Fields<&Self::valueType, &Self::compareType, &Self::targetRatio, &Self::checkEvenDying>();
}

void BuffCondition::Describe(engine::TypeBuilder<BuffCondition>& type) {
  type.Name("BuffCondition").Fields<&BuffCondition::type>();
}

void BattleCondition::Describe(engine::TypeBuilder<BattleCondition>& type) {
  type.Name("BattleCondition").Fields<&BattleCondition::type>();
}

void LogicCondition::Describe(engine::TypeBuilder<LogicCondition>& type) {
  using Self = LogicCondition;
  type.Name("LogicCondition")
      .Fields<&Self::type, &Self::valueCondition, &Self::buffCondition, &Self::battleCondition>();
}

}  // namespace battle
