// Food and weapons to drop, as scripts report them.
#pragma once

#include "battle/data/SpawnInfo.h"

namespace battle {

// Food that a player drops on death.
struct PlayerDropFood {
  int32_t playerID = 0;
  std::vector<FoodSpawnInfo> foodInfos;
  void From(const TableRow& row);
};

// Food that appears when a player takes a rune.
struct RuneDropFood {
  int32_t getedPlayerID = 0;
  std::vector<FoodSpawnInfo> foodInfos;
  void From(const TableRow& row);
};

// Weapons that appear when a player buys them.
struct PlayerDropWeapon {
  int32_t playerID = 0;
  std::vector<WeaponSpawnInfo> weaponInfos;
  void From(const TableRow& row);
};

}  // namespace battle
