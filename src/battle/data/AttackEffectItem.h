// What a hit does to its target besides the damage.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct AttackEffectItem {
  int32_t id = 0;
  int32_t turnAround = 0;  // above 0 the target turns toward the attack, below 0 away from it
  LFloat attackFlinch;     // distance of the push; below 0 it pulls
  LFloat attackFlinchTime;
  std::string statusEffectName;
  LFloat statusEffectTime;
  int32_t statusEffectLevel = 0;
  LFloat statusEffectProbability = LFloat::one;
  LFloat statusEffectProbabilityAtBack = LFloat::one;
  bool applyStatusEffectByDir = false;  // hits from behind use `statusEffectProbabilityAtBack`
  LFloat backDamageBonus;
  std::string nextStateName;  // state that the target enters
  std::string deadStateName;  // state that the target enters on death

  void From(const TableRow& row);
};

}  // namespace battle
