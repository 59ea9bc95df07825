// Makes pairs of places in the town of Meshes.h, for path queries. Some places are inside walls.
#pragma once

#include <utility>
#include <vector>

#include "navigation/Geometry.h"

namespace navigation {

inline std::vector<std::pair<LVector3, LVector3>> MakeQueries(int32_t count) {
  uint64_t seed = 7;
  const auto draw = [&] {
    seed = seed * 6364136223846793005 + 1442695040888963407;
    return static_cast<int64_t>(seed >> 33) % 1200000;
  };
  std::vector<std::pair<LVector3, LVector3>> queries;
  for (int32_t i = 0; i < count; ++i) {
    const int64_t x = draw(), z = draw(), toX = draw(), toZ = draw();
    queries.emplace_back(LVector3::FromRaw(x, 0, z), LVector3::FromRaw(toX, 0, toZ));
  }
  return queries;
}

}  // namespace navigation
