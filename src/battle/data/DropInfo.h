// What the scripts tell of drops.
#pragma once

#include "battle/data/SpawnInfo.h"

namespace battle {

// A player died.
struct PlayerDropFood {
  int32_t playerID = 0;
  std::vector<FoodSpawnInfo> foodInfos;
  void From(const TableRow& row);
};

// A player took a rune.
struct RuneDropFood {
  int32_t getedPlayerID = 0;
  std::vector<FoodSpawnInfo> foodInfos;
  void From(const TableRow& row);
};

// A player bought a weapon.
struct PlayerDropWeapon {
  int32_t playerID = 0;
  std::vector<WeaponSpawnInfo> weaponInfos;
  void From(const TableRow& row);
};

}  // namespace battle
