// Conversions between the simulation's fixed-point vectors and the engine's floating-point ones, and helper
// functions for vectors. Fractions below 0.0001 are truncated towards zero.
#pragma once

#include <span>
#include <vector>

#include "engine/base/Geometry.h"
#include "math/LQuaternion.h"
#include "math/LVectorInt.h"

namespace Lockstep::Math {

struct LMathExtension {
  // Conversions from the engine's types to the simulation's.
  static constexpr LVector3 ToLVector3(engine::Vector3 v) { return {v.x, v.y, v.z}; }
  static constexpr LVector2 ToLVector2XZ(engine::Vector3 v) { return {v.x, v.z}; }
  static constexpr LQuaternion ToLQuaternion(engine::Quaternion v) { return {v.x, v.y, v.z, v.w}; }

  // Conversions from the simulation's types to the engine's.
  static constexpr engine::Vector3 ToVector3(const LVector3& v) {
    return {v.x.ToFloat(), v.y.ToFloat(), v.z.ToFloat()};
  }
  static constexpr engine::Quaternion ToQuaternion(const LQuaternion& v) {
    return {v.x.ToFloat(), v.y.ToFloat(), v.z.ToFloat(), v.w.ToFloat()};
  }

  // Conversions between 2D, 3D and grid vectors. A 2D vector lies on the ground: its y is the z of 3D space.
  static constexpr LVector3 ToLVector3XZ(LVector2 v, LFloat y) { return {v.x, y, v.y}; }
  static constexpr LVector2 ToLVector2XZ(const LVector3& v) { return {v.x, v.z}; }
  static constexpr LVector2 ToLVector2(LVector2Int v) { return {LFloat(v.x), LFloat(v.y)}; }
  static constexpr LVector3 ToLVector3(const LVector3Int& v) { return {v.x, v.y, v.z}; }
  static constexpr LVector3Int ToLVector3Int(const LVector3& v) {
    return {v.x.ToInt(), v.y.ToInt(), v.z.ToInt()};
  }
  static constexpr LVector3Int Floor(const LVector3& v) {
    return {LMath::FloorToInt(v.x), LMath::FloorToInt(v.y), LMath::FloorToInt(v.z)};
  }

  // Rotations by 90 degrees clockwise and counterclockwise.
  static constexpr LVector2 RightVec(LVector2 v) { return {v.y, -v.x}; }
  static constexpr LVector2 LeftVec(LVector2 v) { return {-v.y, v.x}; }
  // Heading in degrees, clockwise from +y, between -360 and 360.
  static LFloat ToDeg(LVector2 v) {
    const LFloat degrees = LFloat::f90 - LMath::Atan2(v.y, v.x) * LMath::Rad2Deg;
    return LFloat::FromRaw(degrees._val % LFloat::f360._val);
  }

  // ---- Nothing in the program calls these.
  static constexpr LFloat ToLFloat(float v) { return LFloat(v); }
  static constexpr LFloat ToLFloat(WholeNumber auto v) { return LFloat(v); }
  static constexpr LVector2 ToLVector2(engine::Vector2 v) { return {v.x, v.y}; }
  static constexpr LVector2 ToLVector2(engine::Vector2Int v) { return {LFloat(v.x), LFloat(v.y)}; }
  static constexpr LVector3 ToLVector3(engine::Vector3Int v) { return {v.x, v.y, v.z}; }
  static constexpr LVector2Int ToLVector2Int(engine::Vector2Int v) { return {v.x, v.y}; }
  static constexpr LVector3Int ToLVector3Int(engine::Vector3Int v) { return {v.x, v.y, v.z}; }
  static constexpr engine::Vector2 ToVector2(LVector2 v) { return {v.x.ToFloat(), v.y.ToFloat()}; }
  static constexpr engine::Vector3 ToVector3(LVector2 v) { return {v.x.ToFloat(), v.y.ToFloat(), 0}; }
  static constexpr engine::Vector3 ToVector3XZ(LVector2 v, LFloat y = LFloat::zero) {
    return {v.x.ToFloat(), y.ToFloat(), v.y.ToFloat()};
  }
  static constexpr engine::Vector2Int ToVector2Int(LVector2Int v) { return {v.x, v.y}; }
  static constexpr engine::Vector3Int ToVector3Int(const LVector3Int& v) { return {v.x, v.y, v.z}; }
  static constexpr LVector3 ToLVector3(LVector2 v, int32_t y = 0) { return {v.x, LFloat(y), v.y}; }
  static constexpr LVector2Int ToLVector2Int(LVector2 v) { return {v.x.ToInt(), v.y.ToInt()}; }
  static constexpr LVector2Int Floor(LVector2 v) { return {LMath::FloorToInt(v.x), LMath::FloorToInt(v.y)}; }
  static constexpr LVector2 BackVec(LVector2 v) { return -v; }
  static constexpr LFloat Abs(LFloat v) { return LMath::Abs(v); }
};

struct LVectorExtension {
  static std::vector<engine::Vector3> ToVecArray(std::span<const LVector3> vectors);
  static std::vector<LVector3> ToLVecArray(std::span<const engine::Vector3> vectors);
};

}  // namespace Lockstep::Math
