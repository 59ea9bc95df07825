// Unused: the battle compares the values of CharacterTypes.h themselves.
// Single bits for a character's element, career and gender, for masks that name several of them.
#pragma once

#include "battle/data/CharacterTypes.h"

namespace battle {

enum class CharacterProperty : int32_t { None, Fire, Ice, Dark, Holy, Thunder };
enum class PropertyFlag : int32_t { Fire = 1, Ice = 2, Dark = 4, Holy = 8, Thunder = 16 };
enum class CareerFlag : int32_t { Swordsman = 1, Knight = 2, Magician = 4, DivineOfficer = 8, Assassin = 16 };
enum class GenderFlag : int32_t { Woman = 1, Man = 2 };

// The bit of an enum value, counted from 1. None, which is 0, gives the highest bit.
template <class Flag>
constexpr Flag FlagOfNumber(int32_t number) {
  return static_cast<Flag>(1u << ((static_cast<uint32_t>(number) - 1) & 31));
}

struct PropertyConverter {
  static constexpr PropertyFlag ToFlag(CharacterProperty prop) {
    return FlagOfNumber<PropertyFlag>(static_cast<int32_t>(prop));
  }
};
struct CareerConverter {
  static constexpr CareerFlag ToFlag(int32_t careerID) { return FlagOfNumber<CareerFlag>(careerID); }
};
struct GenderConverter {
  static constexpr GenderFlag ToFlag(CharacterGender gender) {
    return FlagOfNumber<GenderFlag>(static_cast<int32_t>(gender));
  }
};

static_assert(PropertyConverter::ToFlag(CharacterProperty::Thunder) == PropertyFlag::Thunder);
static_assert(CareerConverter::ToFlag(5) == CareerFlag::Assassin);
static_assert(GenderConverter::ToFlag(CharacterGender::Man) == GenderFlag::Man);

}  // namespace battle
