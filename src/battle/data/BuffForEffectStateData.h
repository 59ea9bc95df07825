// A rule: a fighter with `requiredBuff` gives `effectName` to its puppets or projectiles.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct BuffForEffectStateData {
  std::string requiredBuff;
  int32_t targetType = 0;
  std::string effectName;
  int32_t effectLevel = 0;
  std::vector<int32_t> affectPuppets;
  std::vector<std::string> affectProjectiles;

  void From(const TableRow& row);
};

}  // namespace battle
