// The tables of everything that lies in the arena or belongs to a character. Scripts fill each once; look-ups
// give the table's own record, or null.
#pragma once

#include "battle/data/EquipData.h"
#include "battle/data/FoodData.h"
#include "battle/data/PuppetData.h"
#include "battle/data/SmallTables.h"

namespace battle {

class WeaponDataManager {
 public:
  static void Describe(engine::TypeBuilder<WeaponDataManager>& type);
  static void InitWeaponDataMap(const engine::ScriptTable& lt);
  // Call after InitWeaponDataMap, whose records it completes.
  static void InitWeaponAmmoDataMap(const engine::ScriptTable& lt);
  static const WeaponData* GetWeaponData(int32_t weaponID);
  // Returns the weapons in the order of the table. The next call overwrites the returned list.
  static const std::vector<const WeaponData*>& GetAllWeaponByType(EWeaponType weaponType);
  static std::vector<const WeaponData*> GetAllWeapons();
};

class FoodDataManager {
 public:
  static void Describe(engine::TypeBuilder<FoodDataManager>& type);
  static void InitFoodDataMap(const engine::ScriptTable& lt);
  static const FoodData* GetFoodData(int32_t foodID);
  // Returns the food in the order of the table. The next call overwrites the returned list.
  static const std::vector<const FoodData*>& GetAllFoodByType(EFoodType foodType);
};

class ScrollDataManager {
 public:
  static void Describe(engine::TypeBuilder<ScrollDataManager>& type);
  static void InitScrollDataMap(const engine::ScriptTable& lt);
  static const ScrollData* GetScrollData(int32_t scrollID);
  static std::vector<const ScrollData*> GetAllScrollData();
};

class PuppetDataManager {
 public:
  static void Describe(engine::TypeBuilder<PuppetDataManager>& type);
  static void Init(const engine::ScriptTable& lt);
  static const PuppetData* GetPuppetData(int32_t puppetID);
};

class NpcDataManager {
 public:
  static void Describe(engine::TypeBuilder<NpcDataManager>& type);
  static void InitNpcData(const engine::ScriptTable& lt);
  // Logs an unknown id.
  static const NpcData* GetNpcData(int32_t npcID);
};

class ItemDataManager {
 public:
  static void Describe(engine::TypeBuilder<ItemDataManager>& type);
  static void Init(const engine::ScriptTable& lt);
  static const ItemData* GetItemData(int32_t itemID);
};

class PropertyDataManager {
 public:
  static void Describe(engine::TypeBuilder<PropertyDataManager>& type);
  static void InitPropertyData(const engine::ScriptTable& lt);
  static const PropertyData* GetPropertyData(int32_t property);
  // For scripts only: whether `propB` is the `upToProperty` or `downToProperty` in the table row of `propA`.
  static bool IsPropertyUpTo(int32_t propA, int32_t propB);
  static bool IsPropertyDownTo(int32_t propA, int32_t propB);
};

// Empties all these tables, which scripts then have to fill again.
void ClearItemTables();

}  // namespace battle
