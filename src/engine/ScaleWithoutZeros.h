// Replaces scales of 0 by 1. Pages and lists may open by growing from scale 0; objects placed in them
// meanwhile are placed as for the full size.
#pragma once

#include "engine/base/Geometry.h"

namespace engine {

// A scale of 0 counts as 1.
inline Vector3 ScaleWithoutZeros(Vector3 scale) {
  const auto grown = [](float along) { return along == 0 ? 1 : along; };
  return {grown(scale.x), grown(scale.y), grown(scale.z)};
}

// The local scale that keeps an object's size when the scale above it changes from `from` to `to`.
inline Vector3 KeepSize(Vector3 scale, Vector3 from, Vector3 to) {
  const Vector3 size = from.Scale(scale);
  return {size.x / to.x, size.y / to.y, size.z / to.z};
}

class Transform;
// The local scale at which `object` keeps its size in the world below `parent`. Null means no parent.
Vector3 GetScaleBelow(const Transform* parent, const Transform& object);

}  // namespace engine
