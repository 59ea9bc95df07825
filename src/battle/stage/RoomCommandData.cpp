#include "battle/stage/RoomCommandData.h"

namespace battle {

void RoomCommandData::From(const TableRow& row) {
  handlerID.clear();
  commandType = RoomCommandType::None;
  repeatable = passOnFinish = false;
  row.Read("handlerID", handlerID);
  row.Read("commandType", commandType);
  row.Read("repeatable", repeatable);
  row.Read("passOnFinish", passOnFinish);
  if (row.Has("monsterData")) row.Sub("monsterData").ReadArray("monsterInfos", monsterInfos);
  if (row.Has("foodData")) row.Sub("foodData").ReadArray("foodInfos", foodInfos);
  if (!row.Has("randomEffectData")) return;
  const TableRow effects = row.Sub("randomEffectData");
  randomEffectData = {};
  effects.Read("objGenerateCount", randomEffectData.objGenerateCount);
  randomEffectData.effectGenerateCount = randomEffectData.objGenerateCount;
  effects.Read("playerID", randomEffectData.playerID);
}

}  // namespace battle
