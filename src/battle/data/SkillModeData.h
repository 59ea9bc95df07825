// What a player's game mode adds to a skill. Bonuses are fractions: 0.5 is half as much again.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct SkillModeData {
  EncryptedFloat projectileEfficiencyBonus;
  EncryptedFloat efficiencyBonus;
  EncryptedFloat spRequirementBonus;
  std::vector<EncryptedInt> effectIDs;
  std::vector<EncryptedInt> projectileEffectIDs;

  void From(const TableRow& row);
};

}  // namespace battle
