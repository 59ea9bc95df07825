// The server's answer to a command point, a place of the stage that asks it what to spawn there.
#pragma once

#include "battle/data/SpawnInfo.h"

namespace battle {

struct RoomCommandType {
  static constexpr int32_t None = 0;
  static constexpr int32_t SpawnMonster = 1;
  static constexpr int32_t SpawnPot = 2;
  static constexpr int32_t SpawnDropBox = 3;
  static constexpr int32_t SpawnRandomEffect = 4;
  static constexpr int32_t SpawnFood = 5;
};

// The server's last answer about what to spawn. Lists that an answer leaves out keep their old content.
struct RoomCommandData {
  std::string handlerID;
  int32_t commandType = RoomCommandType::None;
  bool repeatable = false;
  bool passOnFinish = false;
  std::vector<MonsterSpawnInfo> monsterInfos;
  std::vector<FoodSpawnInfo> foodInfos;
  struct RandomEffect {
    int32_t objGenerateCount = 0;
    int32_t effectGenerateCount = 0;
    int32_t playerID = 0;
  } randomEffectData;

  // `isAsked` is false for an answer without a request.
  void From(const TableRow& row, bool isAsked);
  // Number of objects that this answer of the server brings into the arena; see MonsterSpawnInfo.
  size_t GetArenaLoad() const;
};

}  // namespace battle
