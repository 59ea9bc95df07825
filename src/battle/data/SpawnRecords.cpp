// Readers of what server and scripts place in the arena.
#include "battle/data/DropInfo.h"
#include "battle/data/SpawnInfo.h"

namespace battle {

void FoodSpawnInfo::From(const TableRow& row) {
  row.Read("foodID", foodID);
  row.Read("networkID", networkID);
}

void WeaponSpawnInfo::From(const TableRow& row) {
  row.Read("weaponID", weaponID);
  row.Read("networkID", networkID);
}

void RewardItemInfo::From(const TableRow& row) {
  row.Read("rewardID", rewardID);
  row.Read("rewardGuid", rewardGuid);
}

void RoomRewardData::From(const TableRow& row) {
  row.ReadArray("rewardItemInfos", rewardItemInfos);
}

void MonsterSpawnInfo::From(const TableRow& row) {
  row.Read("monsterID", monsterID);
  row.Read("networkID", networkID);
  row.Read("groupID", groupID);
  row.Read("groupIndex", groupIndex);
  row.Read("level", level);
  row.Read("strategyLevel", strategyLevel);
  row.Read("faction", faction);
  row.Read("isBoss", isBoss);
  DifficultyBonusInfo bonus;
  bonus.From(row);
  bonusInfo.From(bonus);
  if (row.Has("rewardData")) rewardData.From(row.Sub("rewardData"));
  if (row.Has("effects")) row.ReadArray("effects", effects);
  if (row.Has("foodInfos")) row.ReadArray("foodInfos", foodSpawnInfos);
  if (row.Has("weaponInfos")) row.ReadArray("weaponInfos", weaponSpawnInfos);
}

void PlayerDropFood::From(const TableRow& row) {
  row.Read("playerID", playerID);
  row.ReadArray("foodInfos", foodInfos);
}

void RuneDropFood::From(const TableRow& row) {
  row.Read("getedPlayerID", getedPlayerID);
  row.ReadArray("foodInfos", foodInfos);
}

void PlayerDropWeapon::From(const TableRow& row) {
  row.Read("playerID", playerID);
  row.ReadArray("weaponInfos", weaponInfos);
}

}  // namespace battle
