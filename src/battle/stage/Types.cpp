#include "battle/stage/Types.h"

#include "battle/data/DataTypes.h"
#include "battle/stage/FoodSpawner.h"
#include "battle/stage/MonsterSpawner.h"
#include "battle/stage/RoomCommandImplementerManager.h"

namespace battle {

void RegisterStageTypes() {
  AddTypes<RoomCommandHandler, RoomCommandImplementerManager, MonsterSpawner, FoodSpawner>();
  CommandImplementers::add = [](engine::SceneObject& room) -> CommandImplementers* {
    return &room.GetOrAddComponent<RoomCommandImplementerManager>();
  };
}

}  // namespace battle
