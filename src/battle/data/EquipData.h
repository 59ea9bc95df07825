// What players can wear: weapons, and the scrolls that call a mount.
#pragma once

#include "battle/data/TableRow.h"

namespace battle {

struct EquipObjData {
  std::string prefab;  // template of the model
  std::string aiName;  // AI template for whoever holds the equipment
  std::string name;    // name shown to players
};

enum class EWeaponType : int32_t { None, Weapon, KillWeapon, WeaponBuff, WeaponRune, Crown };
enum class EWeaponRuneType : int32_t { None, Water, Fire, Soil };
// How ammunition recovers: shot by shot, the whole magazine at once, or shot by shot until it is empty and
// then at once.
enum class WeaponAmmoRecoverType : int32_t { None, ImmediatelyRecover, OverallRecover, BlendRecover };

// The ammunition of a weapon, a row of a table of its own.
struct WeaponAmmoData {
  int32_t weaponID = 0;
  int32_t ammo = 0;  // 0 and -1 never run out
  int32_t ammoPerFloatingGrid = 0;
  LFloat ammoRecoverInterval;  // seconds to recover one shot
  bool hideOnNoAmmo = false;
  WeaponAmmoRecoverType recoverAmmoType = WeaponAmmoRecoverType::None;
  LFloat recoverIntervalTime;  // seconds without a shot before a refill starts
  LFloat recoverWaitTime;      // seconds that refilling the whole magazine takes
  void From(const TableRow& row);
};

struct WeaponData : EquipObjData, WeaponAmmoData {
  int32_t addEXP = 0;
  LFloat cdTime;           // seconds
  std::string dropPrefab;  // template of the weapon on the ground
  EWeaponType weaponType = EWeaponType::None;
  EWeaponRuneType weaponRuneType = EWeaponRuneType::None;
  LFloat pickRadius;
  LFloat runeCDTime;
  std::vector<int32_t> attackIDs;  // ids of the weapon's skills
  std::vector<std::string> effectIDs;
  void From(const TableRow& row);
};

struct ScrollData : EquipObjData {
  int32_t scrollID = 0;
  int32_t mountID = 0;
  void From(const TableRow& row);
};

}  // namespace battle
