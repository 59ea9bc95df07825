// Pages and lists open by growing out of nothing. What is placed in them meanwhile is placed for their full
// size.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

// A scale of 0 counts as 1.
inline Vector3 GrownScale(Vector3 scale) {
  const auto grown = [](float along) { return along == 0 ? 1 : along; };
  return {grown(scale.x), grown(scale.y), grown(scale.z)};
}

}  // namespace engine
