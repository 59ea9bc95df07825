/*
 * Sorts the components of the listed objects into two lists; an object with both kinds enters
 * both, and empty references are skipped.
 */
#include "battle/stage/events/PlacedSpawners.h"

namespace battle {

void PlacedSpawners::Follow(std::span<const engine::Ref<engine::SceneObject>> objects) {
  for (const auto& object : objects) {
    if (!object) continue;
    if (auto* const spawner = object->GetComponent<MonsterSpawner>()) own_.emplace_back(spawner);
    if (auto* const point = object->GetComponent<RoomCommandHandler>()) points_.emplace_back(point);
  }
}

}  // namespace battle
