/*
 * Reads a server answer over the previous one and measures how many objects it brings.
 */
#include "battle/stage/RoomCommandData.h"

namespace battle {

void RoomCommandData::From(const TableRow& row, bool isAsked) {
  using Self = RoomCommandData;
  // Reset these so that nothing of the last answer carries over, unlike the lists below, which
  // change only if the row has them.
  handlerID.clear();
  commandType = RoomCommandType::None;
  repeatable = passOnFinish = false;
  row.Read<&Self::handlerID, &Self::commandType, &Self::repeatable, &Self::passOnFinish>(*this);
  if (row.Has("monsterData")) row.Sub("monsterData").ReadArray("monsterInfos", monsterInfos);
  if (row.Has("foodData")) row.Sub("foodData").ReadArray("foodInfos", foodInfos);
  // Also marks the lists of an earlier answer that stay.
  const auto mark = [isAsked](auto& infos) {
    for (auto& info : infos) info.isUnasked = !isAsked;
  };
  mark(foodInfos);
  mark(monsterInfos);
  for (MonsterSpawnInfo& info : monsterInfos) {
    // Monsters carry their own food and weapon entries, which need the same mark.
    mark(info.foodSpawnInfos);
    mark(info.weaponSpawnInfos);
  }
  if (!row.Has("randomEffectData")) return;
  const TableRow effects = row.Sub("randomEffectData");
  randomEffectData = {};
  effects.Read("objGenerateCount", randomEffectData.objGenerateCount);
  // Both counts start equal: 3 objects also mean 3 effects.
  randomEffectData.effectGenerateCount = randomEffectData.objGenerateCount;
  effects.Read("playerID", randomEffectData.playerID);
}

size_t RoomCommandData::GetArenaLoad() const {
  // The command type picks the list, so one kept from an earlier answer of another type doesn't
  // count: 4 food entries give 4, whatever `monsterInfos` holds.
  if (commandType == RoomCommandType::SpawnFood) return foodInfos.size();
  if (commandType != RoomCommandType::SpawnMonster) return 1;
  size_t arenaLoad = 0;
  for (const MonsterSpawnInfo& info : monsterInfos) arenaLoad += info.GetArenaLoad();
  return arenaLoad;
}

}  // namespace battle
