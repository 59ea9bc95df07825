// How much stronger a room's difficulty makes its monsters, as fractions.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct DifficultyBonusInfo {
  LFloat monHPBonus;
  LFloat monAttBonus;
  LFloat monDefBonus;
  LFloat monArmorBonus;
  void From(const TableRow& row);
};

struct MonsterBonusInfo {
  LFloat hpBonus;
  LFloat attBonus;
  LFloat defBonus;
  LFloat armorBonus;
  void From(const DifficultyBonusInfo& info);
};

}  // namespace battle
