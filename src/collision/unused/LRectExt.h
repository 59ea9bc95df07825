// Unused: the program converts with LMathExtension.
// Converts between points on the rendered ground plane and in 3D space.
#pragma once

#include "engine/base/Geometry.h"

namespace Lockstep::Collision2D::LRectExt {

constexpr engine::Vector2 ToVector2XZ(engine::Vector3 vec) {
  return {vec.x, vec.z};
}
constexpr engine::Vector3 ToVector3(engine::Vector2 vec, int32_t y) {
  return {vec.x, static_cast<float>(y), vec.y};
}

}  // namespace Lockstep::Collision2D::LRectExt
