/*
 * Looks up a fighter's current or highest HP, SP or TP and forms ratios. Names other than HP and
 * SP read TP.
 */
#include "battle/effects/Attributes.h"

namespace battle {

int32_t GetCurrent(const FightableCharacter& character, AttrName name) {
  return name == AttrName::HP   ? character.curHP()
         : name == AttrName::SP ? character.curSP()
                                : character.curTP();
}

int32_t GetMax(const FightableCharacter& character, AttrName name) {
  return name == AttrName::HP   ? character.maxHP()
         : name == AttrName::SP ? character.maxSP()
                                : character.maxTP();
}

LFloat RatioOf(int32_t value, int32_t max) {
  // Converts before dividing: 30 of 120 gives 0.25, where whole numbers would give 0.
  return max == 0 ? LFloat::zero : LFloat(value) / LFloat(max);
}

void DescribeType(engine::TypeBuilder<AttrValueType>& type) {
  type.Name("ValueType");
}

}  // namespace battle
