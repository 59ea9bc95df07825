// Readers of what server and scripts place in the arena.
#include "battle/data/DropInfo.h"
#include "battle/data/SpawnInfo.h"

namespace battle {

// `isUnasked` isn't taken from the row, as it says how the answer arrived; whoever handles the
// answer has to set it.
void FoodSpawnInfo::From(const TableRow& row) {
  using Self = FoodSpawnInfo;
  row.Read<&Self::foodID, &Self::networkID>(*this);
}

void WeaponSpawnInfo::From(const TableRow& row) {
  using Self = WeaponSpawnInfo;
  row.Read<&Self::weaponID, &Self::networkID>(*this);
}

void RewardItemInfo::From(const TableRow& row) {
  using Self = RewardItemInfo;
  row.Read<&Self::rewardID, &Self::rewardGuid>(*this);
}

void RoomRewardData::From(const TableRow& row) {
  row.ReadArray("rewardItemInfos", rewardItemInfos);
}

// Only fills the fields; whether the monster can be used is a separate question for IsValid, which
// wants a positive monsterID and level.
void MonsterSpawnInfo::From(const TableRow& row) {
  using Self = MonsterSpawnInfo;
  row.Read<&Self::monsterID, &Self::networkID, &Self::groupID, &Self::groupIndex, &Self::level,
           &Self::strategyLevel, &Self::faction, &Self::isBoss>(*this);
  // The difficulty bonuses stand in the same row as the monster. They are read into a temporary
  // record, from which bonusInfo is then derived.
  DifficultyBonusInfo bonus;
  bonus.From(row);
  bonusInfo.From(bonus);
  // Reward, effects, food and weapons are optional: without its key, a member keeps the value it
  // had.
  if (row.Has("rewardData")) rewardData.From(row.Sub("rewardData"));
  if (row.Has("effects")) row.ReadArray("effects", effects);
  if (row.Has("foodInfos")) row.ReadArray("foodInfos", foodSpawnInfos);
  if (row.Has("weaponInfos")) row.ReadArray("weaponInfos", weaponSpawnInfos);
}

size_t MonsterSpawnInfo::GetArenaLoad() const {
  constexpr size_t kMonster = 5;
  // A monster that drops two foods and one weapon counts 5 + 2 + 1 = 8. Its reward items and
  // effects add nothing.
  return kMonster + foodSpawnInfos.size() + weaponSpawnInfos.size();
}

void PlayerDropFood::From(const TableRow& row) {
  using Self = PlayerDropFood;
  row.Read<&Self::playerID>(*this);
  row.ReadArray("foodInfos", foodInfos);
}

void RuneDropFood::From(const TableRow& row) {
  using Self = RuneDropFood;
  row.Read<&Self::getedPlayerID>(*this);
  row.ReadArray("foodInfos", foodInfos);
}

void PlayerDropWeapon::From(const TableRow& row) {
  using Self = PlayerDropWeapon;
  row.Read<&Self::playerID>(*this);
  row.ReadArray("weaponInfos", weaponInfos);
}

}  // namespace battle
