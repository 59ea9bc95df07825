// A single test of the fighter with a status effect: of a value such as its HP, or of its other effects.
#pragma once

#include "battle/effects/Attributes.h"

namespace battle {

struct CheckArgs {
  bool isParried = false;
  void Reset() { isParried = false; }
};

struct ValueCondition {
  static void Describe(engine::TypeBuilder<ValueCondition>& type);
  AttrName valueType = AttrName::HP;
  CompareType compareType = CompareType::Equal;
  LFloat targetRatio;
  bool checkEvenDying = false;
  bool Check(const FightableCharacter& character) const;
};

struct BuffCondition {
  enum class Type : int32_t { AnyDebuff, AnyBlockBuff };
  static void Describe(engine::TypeBuilder<BuffCondition>& type);
  Type type = Type::AnyDebuff;
  bool Check(const FightableCharacter& character) const;
};

struct BattleCondition {
  enum class Type : int32_t { OnParried };
  static void Describe(engine::TypeBuilder<BattleCondition>& type);
  Type type = Type::OnParried;
  bool Check(const CheckArgs* args) const { return args && type == Type::OnParried && args->isParried; }
};

struct LogicCondition {
  enum class ConditionType : int32_t { None, ValueCondition, BuffCondition, BattleCondition };
  static void Describe(engine::TypeBuilder<LogicCondition>& type);
  ConditionType type = ConditionType::None;
  ValueCondition valueCondition;
  BuffCondition buffCondition;
  BattleCondition battleCondition;
  // `args` may be null.
  bool Check(const FightableCharacter& character, const CheckArgs* args) const;
};

}  // namespace battle
