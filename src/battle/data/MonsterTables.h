// Rows of the monster tables for attributes by level, immunity to buffs, and HP and attack factors by hero.
#pragma once

#include <map>

#include "battle/data/TableRow.h"

namespace battle {

// One attribute at all levels, for the monsters with the tag.
struct AttrData {
  std::string tag;
  std::map<int32_t, float> values;  // by level, from the columns "level1", "level2" ...
  void From(const TableRow& row);
};

struct MonsterBuffImmuneData {
  int32_t buffImmuneID = 0;
  std::vector<std::string> buffs;
  void From(const TableRow& row);
};

struct MonsterHeroCorrectionData {
  int32_t heroID = 0;
  EncryptedFloat hpFactor;
  EncryptedFloat attackFactor;
  void From(const TableRow& row);
};

}  // namespace battle
