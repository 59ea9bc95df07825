/*
 * Keeps the tables of weapons, food, scrolls, puppets, NPCs, items and properties for the whole
 * process, behind static functions. An Init function fills a table from script data, and the
 * getters hand out pointers to the stored records, not copies. Weapons take two passes, as their
 * ammo values come from a second script table. ClearItemTables ends the life of all the records at
 * once.
 */
#include "battle/data/ItemDataManagers.h"

#include "battle/data/DataTable.h"

namespace battle {
namespace {

// Each table is given a label, a function that takes the key from a record, and the message for a
// key that occurs twice.
DataTable<int32_t, WeaponData> weaponDataMap(
    "weapon", [](const WeaponData& row) { return row.weaponID; }, "Duplicated Weapon data for item [{0}]");
DataTable<int32_t, FoodData> foodDataMap(
    "food", [](const FoodData& row) { return row.foodID; }, "Duplicated Food data for item [{0}]");
DataTable<int32_t, ScrollData> scrollDataMap(
    "scroll", [](const ScrollData& row) { return row.scrollID; }, "Duplicated Scroll data for item [{0}]");
DataTable<int32_t, PuppetData> puppetDataMap(
    "puppet", [](const PuppetData& row) { return row.puppetID; }, "Duplicated puppet data [{0}]");
DataTable<int32_t, NpcData> npcDataMap(
    "npc", [](const NpcData& row) { return row.npcID; }, "Duplicated monster data for npcID: [{0}]");
DataTable<int32_t, ItemData> itemDataMap(
    "item", [](const ItemData& row) { return row.itemID; }, "Duplicated data for item [{0}]");
DataTable<int32_t, PropertyData> propertyDataMap(
    "property", [](const PropertyData& row) { return row.property; },
    "Duplicated propertyData data.property = {0}");

// Gathers pointers to the accepted rows, in table order. It empties `list` first because some
// callers pass the same static list every time. The pointers refer to the table's own rows, so
// they must not be used after the table is cleared.
template <class Row, class Accept>
void Collect(const std::deque<Row>& rows, std::vector<const Row*>& list, Accept accept) {
  list.clear();
  for (const Row& row : rows) {
    if (accept(row)) list.push_back(&row);
  }
}
constexpr auto kAll = [](const auto&) { return true; };

}  // namespace

void WeaponDataManager::InitWeaponDataMap(const engine::ScriptTable& lt) {
  weaponDataMap.Fill(lt);
}
// Rows are numbered from 1. A row whose weapon is unknown is skipped, and a later row for the same
// weapon replaces the earlier one.
void WeaponDataManager::InitWeaponAmmoDataMap(const engine::ScriptTable& lt) {
  int64_t number = 0;
  for (const engine::ScriptTable& table : CommonExtern::GetArrayEnumerator(lt)) {
    WeaponAmmoData ammo;
    ammo.From(TableRow(table, "weapon ammo", ++number));
    // The cast limits the assignment to the WeaponAmmoData part, so the weapon's name, prefab,
    // attack IDs and the like survive.
    if (WeaponData* const weapon = weaponDataMap.Find(ammo.weaponID))
      static_cast<WeaponAmmoData&>(*weapon) = ammo;
  }
}
const WeaponData* WeaponDataManager::GetWeaponData(int32_t weaponID) {
  return weaponDataMap.Find(weaponID);
}
const std::vector<const WeaponData*>& WeaponDataManager::GetAllWeaponByType(EWeaponType weaponType) {
  // One list serves all weapon types: after a call for another type, a reference kept from the
  // first call shows the weapons of the second. Copy the list to keep it.
  static std::vector<const WeaponData*> datas;
  Collect(weaponDataMap.Rows(), datas, [&](const WeaponData& row) { return row.weaponType == weaponType; });
  return datas;
}
// Returns a list of its own, which later calls leave alone.
std::vector<const WeaponData*> WeaponDataManager::GetAllWeapons() {
  std::vector<const WeaponData*> list;
  Collect(weaponDataMap.Rows(), list, kAll);
  return list;
}

void FoodDataManager::InitFoodDataMap(const engine::ScriptTable& lt) {
  foodDataMap.Fill(lt);
}
const FoodData* FoodDataManager::GetFoodData(int32_t foodID) {
  return foodDataMap.Find(foodID);
}
const std::vector<const FoodData*>& FoodDataManager::GetAllFoodByType(EFoodType foodType) {
  static std::vector<const FoodData*> datas;
  Collect(foodDataMap.Rows(), datas, [&](const FoodData& row) { return row.foodType == foodType; });
  return datas;
}

void ScrollDataManager::InitScrollDataMap(const engine::ScriptTable& lt) {
  scrollDataMap.Fill(lt);
}
const ScrollData* ScrollDataManager::GetScrollData(int32_t scrollID) {
  return scrollDataMap.Find(scrollID);
}
std::vector<const ScrollData*> ScrollDataManager::GetAllScrollData() {
  std::vector<const ScrollData*> list;
  Collect(scrollDataMap.Rows(), list, kAll);
  return list;
}

void PuppetDataManager::Init(const engine::ScriptTable& lt) {
  puppetDataMap.Fill(lt);
}
const PuppetData* PuppetDataManager::GetPuppetData(int32_t puppetID) {
  return puppetDataMap.Find(puppetID);
}

void NpcDataManager::InitNpcData(const engine::ScriptTable& lt) {
  npcDataMap.Fill(lt);
}
const NpcData* NpcDataManager::GetNpcData(int32_t npcID) {
  const NpcData* const data = npcDataMap.Find(npcID);
  // The caller still gets null after the message and has to check for it.
  if (!data) engine::Log::Error("No npc data match with npcID: [{0}]", npcID);
  return data;
}

void ItemDataManager::Init(const engine::ScriptTable& lt) {
  itemDataMap.Fill(lt);
}
const ItemData* ItemDataManager::GetItemData(int32_t itemID) {
  return itemDataMap.Find(itemID);
}

void PropertyDataManager::InitPropertyData(const engine::ScriptTable& lt) {
  propertyDataMap.Fill(lt);
}
const PropertyData* PropertyDataManager::GetPropertyData(int32_t property) {
  return propertyDataMap.Find(property);
}
// The relation has a direction: if row 3 has `upToProperty` 7, then (3, 7) is true, while (7, 3)
// depends on row 7. Zero means no such property; without that check, (3, 0) would be true for a
// row that has none.
bool PropertyDataManager::IsPropertyUpTo(int32_t propA, int32_t propB) {
  const PropertyData* const data = GetPropertyData(propA);
  return data && data->upToProperty != 0 && data->upToProperty == propB;
}
bool PropertyDataManager::IsPropertyDownTo(int32_t propA, int32_t propB) {
  const PropertyData* const data = GetPropertyData(propA);
  return data && data->downToProperty != 0 && data->downToProperty == propB;
}

// This also discards the ammo values merged into the weapons, so both weapon tables have to be
// filled again, in order. Fetch records and lists anew afterwards.
void ClearItemTables() {
  weaponDataMap.Clear();
  foodDataMap.Clear();
  scrollDataMap.Clear();
  puppetDataMap.Clear();
  npcDataMap.Clear();
  itemDataMap.Clear();
  propertyDataMap.Clear();
}

}  // namespace battle
