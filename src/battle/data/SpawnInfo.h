// Records of the objects that the server places in the arena, with their network ids. `isUnasked` marks
// objects of an answer without a request: peers can forge such answers, so the arena holds only a limited
// amount.
#pragma once

#include "battle/data/MonsterBonusInfo.h"

namespace battle {

struct FoodSpawnInfo {
  int32_t foodID = 0;
  int32_t networkID = 0;
  bool isUnasked = false;
  bool IsValid() const { return foodID > 0 && networkID > 0; }
  void From(const TableRow& row);
};

struct WeaponSpawnInfo {
  int32_t weaponID = 0;
  int32_t networkID = 0;
  bool isUnasked = false;
  bool IsValid() const { return weaponID > 0 && networkID > 0; }
  void From(const TableRow& row);
};

struct RewardItemInfo {
  int32_t rewardID = 0;
  int32_t rewardGuid = 0;
  void From(const TableRow& row);
};

struct RoomRewardData {
  std::vector<RewardItemInfo> rewardItemInfos;
  void From(const TableRow& row);
};

struct MonsterSpawnInfo {
  int32_t monsterID = 0;
  int32_t networkID = 0;
  int32_t groupID = 0;
  int32_t groupIndex = 0;
  int32_t level = 0;
  int32_t strategyLevel = 0;
  int32_t faction = 0;
  int32_t isBoss = 0;  // 1 for a boss
  MonsterBonusInfo bonusInfo;
  RoomRewardData rewardData;         // dropped when the monster dies
  std::vector<std::string> effects;  // status effects that the monster is born with
  std::vector<FoodSpawnInfo> foodSpawnInfos;
  std::vector<WeaponSpawnInfo> weaponSpawnInfos;
  bool isUnasked = false;
  bool IsValid() const { return monsterID > 0 && level > 0; }
  // How many objects the monster counts for: more than one, plus the food and weapons that it drops.
  size_t GetArenaLoad() const;
  void From(const TableRow& row);
};

}  // namespace battle
