// The damage of a hit: one function for each step, in the order in which they apply.
#pragma once

#include "battle/data/CharacterEnhancement.h"

namespace battle::DamageFormula {

inline constexpr int32_t MIN_DAMAGE = 1;

// At least 0, so that penalties of over 100% don't make a value negative.
constexpr LFloat SafeBonus(LFloat bonus) {
  return bonus > LFloat::zero ? bonus : LFloat::zero;
}

// `strength`, increased by a ratio and then by points.
constexpr int32_t Enhanced(int32_t strength, LFloat ratio, LFloat points) {
  const LFloat enhanced = strength * SafeBonus(LFloat::one + ratio) + points;
  return enhanced > LFloat::zero ? enhanced.ToInt() : 0;
}

// A full charge multiplies by `maxStoreMultiple`, none by 1.
constexpr LFloat Charged(LFloat efficiency, LFloat storageValue, LFloat maxStoreMultiple) {
  if (storageValue == LFloat::zero) return efficiency;
  return efficiency * (LFloat::one + (maxStoreMultiple - LFloat::one) * storageValue);
}

constexpr int32_t Damage(int32_t attack, int32_t defence, LFloat efficiency, LFloat resistance) {
  int32_t damage = attack - defence;
  if (efficiency > LFloat::zero) damage = (damage * efficiency).ToInt();
  damage = (damage * SafeBonus(LFloat::one - resistance)).ToInt();
  return damage > MIN_DAMAGE ? damage : MIN_DAMAGE;
}

}  // namespace battle::DamageFormula
