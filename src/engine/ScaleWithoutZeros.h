// For pages and lists that open by growing from scale 0: objects placed in them during that time are placed
// for the full size.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

// A scale of 0 counts as 1.
inline Vector3 ScaleWithoutZeros(Vector3 scale) {
  const auto grown = [](float along) { return along == 0 ? 1 : along; };
  return {grown(scale.x), grown(scale.y), grown(scale.z)};
}

class Transform;
// The local scale with which the object keeps its size in the world below `parent`, null for none.
Vector3 GetScaleBelow(const Transform* parent, const Transform& object);

}  // namespace engine
