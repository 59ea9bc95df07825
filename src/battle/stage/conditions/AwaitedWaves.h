// Counts the server's answers to the command points that a condition lists, since the condition was last
// cleared.
#pragma once

#include <algorithm>
#include <span>

#include "battle/stage/MonsterSpawner.h"

namespace battle {

class AwaitedWaves {
 public:
  using Points = std::span<const engine::Ref<RoomCommandHandler>>;

  // Whether each point has been answered, as often as it is listed, and `test` holds for all monster spawners
  // of these answers that still exist. An answer without monsters counts, too. True for an empty list.
  template <class Test>
  bool AllOf(Points points, Test test) const {
    for (size_t i = 0; i < points.size(); ++i) {
      if (!points[i]) continue;
      const auto waves = std::span(points[i]->GetWaves()).subspan(i < cleared_.size() ? cleared_[i] : 0);
      if (std::ssize(waves) < std::ranges::count(points, points[i])) return false;
      if (!std::ranges::all_of(waves, [&](const auto& wave) { return !wave || test(*wave); })) return false;
    }
    return true;
  }

  void Clear(Points points) {
    cleared_.clear();
    for (const auto& point : points) cleared_.push_back(point ? point->GetWaves().size() : 0);
  }

 private:
  std::vector<size_t> cleared_;  // by the index in the list: number of answers that no longer count
};

}  // namespace battle
