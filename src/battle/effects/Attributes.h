// Fighter values that conditions and actions use, and the comparison of a measured value with a configured
// one.
#pragma once

#include "battle/fighters/FightableCharacter.h"

namespace battle {

enum class AttrName : int32_t { HP, SP, TP };
enum class AttrValueType : int32_t { Ratio, Value };
void DescribeType(engine::TypeBuilder<AttrValueType>& type);

int32_t GetCurrent(const FightableCharacter& character, AttrName name);
int32_t GetMax(const FightableCharacter& character, AttrName name);
// 0 when `max` is 0.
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
