#include "battle/stage/RoomCommandData.h"

namespace battle {

void RoomCommandData::From(const TableRow& row) {
  using Self = RoomCommandData;
  handlerID.clear();
  commandType = RoomCommandType::None;
  repeatable = passOnFinish = false;
  row.Read<&Self::handlerID, &Self::commandType, &Self::repeatable, &Self::passOnFinish>(*this);
  if (row.Has("monsterData")) row.Sub("monsterData").ReadArray("monsterInfos", monsterInfos);
  if (row.Has("foodData")) row.Sub("foodData").ReadArray("foodInfos", foodInfos);
  if (!row.Has("randomEffectData")) return;
  const TableRow effects = row.Sub("randomEffectData");
  randomEffectData = {};
  effects.Read("objGenerateCount", randomEffectData.objGenerateCount);
  randomEffectData.effectGenerateCount = randomEffectData.objGenerateCount;
  effects.Read("playerID", randomEffectData.playerID);
}

size_t RoomCommandData::GetArenaLoad() const {
  constexpr size_t kMonster = 5;
  if (commandType == RoomCommandType::SpawnFood) return foodInfos.size();
  if (commandType != RoomCommandType::SpawnMonster) return 1;
  size_t arenaLoad = 0;
  for (const MonsterSpawnInfo& info : monsterInfos) {
    arenaLoad += kMonster + info.foodSpawnInfos.size() + info.weaponSpawnInfos.size();
  }
  return arenaLoad;
}

}  // namespace battle
