// The monster spawners of objects that a scene's author lists: those on the objects, and those that the
// objects' RoomCommandHandlers create during the match.
#pragma once

#include <algorithm>
#include <span>

#include "battle/stage/MonsterSpawner.h"

namespace battle {

class PlacedSpawners {
 public:
  void Follow(std::span<const engine::Ref<engine::SceneObject>> objects);

  // Calls `visit` for all spawners that still exist, also for those of earlier waves. They are destroyed soon
  // after their last monster's death. If one object is listed, each of its spawners keeps its number.
  template <class Visit>
  void ForEach(Visit visit) const {
    size_t number = 0;
    for (const auto& spawner : own_) {
      if (spawner) visit(*spawner, number);
      ++number;
    }
    for (const auto& point : points_) {
      if (!point) continue;
      for (const auto& wave : point->GetWaves()) {
        if (wave) visit(*wave, number);
        ++number;
      }
    }
  }

  // Whether `test` holds for all spawners that still exist. False while a RoomCommandHandler has no answer.
  // An answer without monsters counts, too.
  template <class Test>
  bool AllOf(Test test) const {
    const auto isAwaited = [](const auto& point) { return point && point->GetWaves().empty(); };
    bool holds = !(own_.empty() && points_.empty()) && std::ranges::none_of(points_, isAwaited);
    ForEach([&](const MonsterSpawner& spawner, size_t) { holds = holds && test(spawner); });
    return holds;
  }

 private:
  std::vector<engine::Ref<MonsterSpawner>> own_;
  std::vector<engine::Ref<RoomCommandHandler>> points_;
};

}  // namespace battle
