// The monster spawners of objects that a scene's author lists: those on the objects, and those that the
// objects' RoomCommandHandlers create during the match.
#pragma once

#include <algorithm>
#include <span>

#include "battle/stage/MonsterSpawner.h"

namespace battle {

class PlacedSpawners {
 public:
  // Call it once, when `owner` is created. `owner` must contain this object.
  void Follow(engine::Component& owner, std::span<const engine::Ref<engine::SceneObject>> objects);
  // In the order of creation; null when destroyed, which happens soon after the last monster's death.
  const std::vector<engine::Ref<MonsterSpawner>>& Get() const { return spawners_; }
  // Whether `test` holds for all spawners that still exist. False while a RoomCommandHandler hasn't created
  // any.
  template <class Test>
  bool AllOf(Test test) const {
    return !spawners_.empty() && unanswered_.empty() &&
           std::ranges::all_of(spawners_, [&](const auto& spawner) { return !spawner || test(*spawner); });
  }

 private:
  std::vector<engine::Ref<MonsterSpawner>> spawners_;
  std::vector<const RoomCommandHandler*> unanswered_;  // only compared, never used
};

}  // namespace battle
