/*
 * Does everything that concerns all bonuses of a fighter through one table of names and member
 * pointers. Description, arithmetic, reading of table rows and conversion to and from arrays all
 * loop over it, so they cover the same fields in the same order. A new bonus needs a member, an
 * entry in the table and a higher ATT_COUNT.
 */
#include "battle/data/CharacterEnhancement.h"

#include "core/FixedPointFields.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

struct NamedField {
  const char* name;
  LFloat CharacterEnhancement::*field;
};
// The position here is the index in ToArray and FromArray: attackValueEnh is 0 and recoverAmmoEnh
// is 13. Moving an entry changes the meaning of arrays made earlier. With fewer entries than
// ATT_COUNT the rest would be null pointers, which the loops would use; more entries don't
// compile.
constexpr NamedField kParts[CharacterEnhancement::ATT_COUNT] = {
    {"attackValueEnh", &CharacterEnhancement::attackValueEnh},
    {"attackEnh", &CharacterEnhancement::attackEnh},
    {"defenceValueEnh", &CharacterEnhancement::defenceValueEnh},
    {"defenceEnh", &CharacterEnhancement::defenceEnh},
    {"attackSpeedEnh", &CharacterEnhancement::attackSpeedEnh},
    {"damResistEnh", &CharacterEnhancement::damResistEnh},
    {"foodExpEnh", &CharacterEnhancement::foodExpEnh},
    {"moveSpeedEnh", &CharacterEnhancement::moveSpeedEnh},
    {"foodAutoPickRadiusEnh", &CharacterEnhancement::foodAutoPickRadiusEnh},
    {"skillCDRecEnh", &CharacterEnhancement::skillCDRecEnh},
    {"healCoefficientEnh", &CharacterEnhancement::healCoefficientEnh},
    {"addHPCoefficientEnh", &CharacterEnhancement::addHPCoefficientEnh},
    {"addXPCoefficientEnh", &CharacterEnhancement::addXPCoefficientEnh},
    {"recoverAmmoEnh", &CharacterEnhancement::recoverAmmoEnh},
};

}  // namespace

void CharacterEnhancement::Describe(engine::TypeBuilder<CharacterEnhancement>& type) {
  for (const NamedField& part : kParts) type.Field(part.name, part.field);
}

// Bonuses add up and don't compound: 0.2 merged with 0.3 gives 0.5. Subtract takes the same values
// away again.
void CharacterEnhancement::Merge(const CharacterEnhancement& other) {
  for (const NamedField& part : kParts) this->*part.field = this->*part.field + other.*part.field;
}
void CharacterEnhancement::Subtract(const CharacterEnhancement& other) {
  for (const NamedField& part : kParts) this->*part.field = this->*part.field - other.*part.field;
}
// Scales the plain numbers as well as the fractions: with factor 2, an attackValueEnh of 10
// becomes 20 and an attackEnh of 0.1 becomes 0.2.
void CharacterEnhancement::Multiply(LFloat factor) {
  for (const NamedField& part : kParts) this->*part.field = this->*part.field * factor;
}

void CharacterEnhancement::From(const TableRow& row) {
  for (const NamedField& part : kParts) row.Read(part.name, this->*part.field);
}

CharacterEnhancement::Array CharacterEnhancement::ToArray() const {
  Array array;
  for (size_t i = 0; i < array.size(); ++i) array[i] = this->*kParts[i].field;
  return array;
}
void CharacterEnhancement::FromArray(std::span<const LFloat> array) {
  // The size is tested before the first write, so a wrong array can't leave the bonuses half
  // replaced.
  if (array.size() != ATT_COUNT) {
    engine::Log::Error("Given data is not valid to set character enhancement!");
    return;
  }
  for (size_t i = 0; i < array.size(); ++i) this->*kParts[i].field = array[i];
}

}  // namespace battle
