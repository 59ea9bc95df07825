// The values of a fighter that conditions and actions are about, and how a measured one must stand to a
// configured one.
#pragma once

#include "battle/fighters/FightableCharacter.h"

namespace battle {

enum class AttrName : int32_t { HP, SP, TP };
enum class AttrValueType : int32_t { Ratio, Value };
void DescribeType(engine::TypeBuilder<AttrValueType>& type);

int32_t GetCurrent(const FightableCharacter& character, AttrName name);
int32_t GetMax(const FightableCharacter& character, AttrName name);
// 0 of a maximum of 0.
LFloat RatioOf(int32_t value, int32_t max);

enum class CompareType : int32_t { Equal, Less, LessOrEqual, Greater, GreaterOrEqual };

template <class T>
constexpr bool Compare(CompareType type, const T& measured, const T& configured) {
  switch (type) {
    case CompareType::Equal:
      return measured == configured;
    case CompareType::Less:
      return measured < configured;
    case CompareType::LessOrEqual:
      return measured <= configured;
    case CompareType::Greater:
      return measured > configured;
    case CompareType::GreaterOrEqual:
      return measured >= configured;
  }
  return false;
}

}  // namespace battle
