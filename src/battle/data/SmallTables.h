// Tables whose rows hold little more than an id.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct ItemData {
  int32_t itemID = 0;
  std::string name;
  void From(const TableRow& row);
};

struct NpcData {
  int32_t npcID = 0;
  void From(const TableRow& row);
};

// A row of the property table, which only scripts use: ids of a property and two related ones; 0 for none.
struct PropertyData {
  int32_t property = 0;
  int32_t upToProperty = 0;
  int32_t downToProperty = 0;
  void From(const TableRow& row);
};

}  // namespace battle
