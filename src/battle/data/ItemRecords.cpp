// Readers of the tables of weapons, food, puppets and smaller things.
#include "battle/data/EquipData.h"
#include "battle/data/FoodData.h"
#include "battle/data/PuppetData.h"
#include "battle/data/SmallTables.h"

namespace battle {

void WeaponAmmoData::From(const TableRow& row) {
  row.Read("weaponID", weaponID);
  row.Read("ammo", ammo);
  row.Read("ammoPerFloatingGrid", ammoPerFloatingGrid);
  row.Read("ammoRecoverInterval", ammoRecoverInterval);
  row.Read("hideOnNoAmmo", hideOnNoAmmo);
  row.Read("recoverAmmoType", recoverAmmoType);
  row.Read("recoverIntervalTime", recoverIntervalTime);
  row.Read("recoverWaitTime", recoverWaitTime);
}

void WeaponData::From(const TableRow& row) {
  row.Read("name", name);
  row.Read("weaponID", weaponID);
  row.Read("addEXP", addEXP);
  row.Read("cdTime", cdTime);
  row.Read("dropPrefab", dropPrefab);
  row.Read("prefab", prefab);
  row.Read("aiName", aiName);
  row.Read("weaponType", weaponType);
  row.Read("weaponRuneType", weaponRuneType);
  row.Read("pickRadius", pickRadius);
  row.Read("runeCDTime", runeCDTime);
  row.ReadArray("attackIDs", attackIDs);
}

void ScrollData::From(const TableRow& row) {
  row.Read("scrollID", scrollID);
  row.Read("mountID", mountID);
  row.Read("prefab", prefab);
  row.Read("aiName", aiName);
  row.Read("name", name);
}

void FoodData::From(const TableRow& row) {
  row.Read("foodID", foodID);
  row.Read("addEXP", addEXP);
  row.Read("prefab", prefab);
  row.Read("foodType", foodType);
  row.Read("runeType", runeType);
  row.Read("foodPickRadius", foodPickRadius);
  row.Read("runeCDTime", runeCDTime);
  row.ReadArray("effectIDs", effectIDs);
}

void PuppetData::From(const TableRow& row) {
  row.Read("puppetID", puppetID);
  row.Read("prefab", prefab);
  row.Read("name", name);
  row.Read("hpOfOwner", hpOfOwner);
  row.Read("attackOfOwner", attackOfOwner);
  row.ReadName("weight", weight);
}

void ItemData::From(const TableRow& row) {
  row.Read("itemID", itemID);
  row.Read("name", name);
}

void NpcData::From(const TableRow& row) {
  row.Read("npcID", npcID);
}

void PropertyData::From(const TableRow& row) {
  row.Read("property", property);
  row.Read("upToProperty", upToProperty);
  row.Read("downToProperty", downToProperty);
}

}  // namespace battle
