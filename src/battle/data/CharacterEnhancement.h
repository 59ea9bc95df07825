// A set of bonuses to a fighter's abilities. The "...ValueEnh" fields and `foodAutoPickRadiusEnh` are added
// to the ability as numbers. All other fields are fractions, such as 0.5 for 50 %.
#pragma once

#include <array>

#include "battle/data/TableRow.h"

namespace battle {

struct CharacterEnhancement {
  LFloat attackValueEnh;
  LFloat attackEnh;
  LFloat defenceValueEnh;
  LFloat defenceEnh;
  LFloat attackSpeedEnh;
  LFloat damResistEnh;
  LFloat foodExpEnh;
  LFloat moveSpeedEnh;
  LFloat foodAutoPickRadiusEnh;
  LFloat skillCDRecEnh;
  LFloat healCoefficientEnh;
  LFloat addHPCoefficientEnh;
  LFloat addXPCoefficientEnh;
  LFloat recoverAmmoEnh;

  static void Describe(engine::TypeBuilder<CharacterEnhancement>& type);

  static constexpr int32_t ATT_COUNT = 14;
  using Array = std::array<LFloat, ATT_COUNT>;

  void Reset(const CharacterEnhancement* other = nullptr) { *this = other ? *other : CharacterEnhancement(); }
  void Merge(const CharacterEnhancement& other);
  void Subtract(const CharacterEnhancement& other);
  void Multiply(LFloat factor);
  void From(const TableRow& row);
  // Returns the values in the order of the fields.
  Array ToArray() const;
  // The array must have `ATT_COUNT` values. Any other number is logged as an error and changes nothing.
  void FromArray(std::span<const LFloat> array);

  bool operator==(const CharacterEnhancement&) const = default;
};

}  // namespace battle
