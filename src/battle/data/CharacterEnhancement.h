// A bundle of changes to a fighter's abilities. Those named "Value" and the radius are added as they are, the
// others are fractions.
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
  // An array of another length is logged and changes nothing.
  void FromArray(std::span<const LFloat> array);

  bool operator==(const CharacterEnhancement&) const = default;
};

}  // namespace battle
