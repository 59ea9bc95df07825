// Readers of the tables of weapons, food, puppets and smaller things.
#include "battle/data/EquipData.h"
#include "battle/data/FoodData.h"
#include "battle/data/PuppetData.h"
#include "battle/data/SmallTables.h"

namespace battle {

// Fills a free-standing record, which InitWeaponAmmoDataMap then copies into the weapon with the
// same `weaponID`.
void WeaponAmmoData::From(const TableRow& row) {
  using Self = WeaponAmmoData;
  row.Read<&Self::weaponID, &Self::ammo, &Self::ammoPerFloatingGrid, &Self::ammoRecoverInterval,
           &Self::hideOnNoAmmo, &Self::recoverAmmoType, &Self::recoverIntervalTime, &Self::recoverWaitTime>(
      *this);
}

// Reads none of the ammo values, though WeaponData inherits them. They keep their initial values
// until InitWeaponAmmoDataMap supplies them.
void WeaponData::From(const TableRow& row) {
  using Self = WeaponData;
  row.Read<&Self::name, &Self::weaponID, &Self::addEXP, &Self::cdTime, &Self::dropPrefab, &Self::prefab,
           &Self::aiName, &Self::weaponType, &Self::weaponRuneType, &Self::pickRadius, &Self::runeCDTime>(
      *this);
  // Lists have a reader of their own and can't join the fields above.
  row.ReadArray("attackIDs", attackIDs);
}

void ScrollData::From(const TableRow& row) {
  using Self = ScrollData;
  row.Read<&Self::scrollID, &Self::mountID, &Self::prefab, &Self::aiName, &Self::name>(*this);
}

// `foodID` must be among the fields read, as foodDataMap takes its key from the record. The same
// holds for the ID of each other table.
void FoodData::From(const TableRow& row) {
  using Self = FoodData;
  row.Read<&Self::foodID, &Self::addEXP, &Self::prefab, &Self::foodType, &Self::runeType,
           &Self::foodPickRadius, &Self::runeCDTime>(*this);
  row.ReadArray("effectIDs", effectIDs);
}

void PuppetData::From(const TableRow& row) {
  using Self = PuppetData;
  row.Read<&Self::puppetID, &Self::prefab, &Self::name, &Self::hpOfOwner, &Self::attackOfOwner>(*this);
  row.ReadName("weight", weight);
}

void ItemData::From(const TableRow& row) {
  using Self = ItemData;
  row.Read<&Self::itemID, &Self::name>(*this);
}

// Only the ID is read, so a look-up chiefly tells whether the NPC is configured.
void NpcData::From(const TableRow& row) {
  using Self = NpcData;
  row.Read<&Self::npcID>(*this);
}

// A zero in either link means that there is no such property, as IsPropertyUpTo and
// IsPropertyDownTo take it.
void PropertyData::From(const TableRow& row) {
  using Self = PropertyData;
  row.Read<&Self::property, &Self::upToProperty, &Self::downToProperty>(*this);
}

}  // namespace battle
