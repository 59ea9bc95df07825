// Sets of direction vectors, such as the local axes of a box or an object.
#pragma once

#include "math/LVector3.h"

namespace Lockstep::Math {

struct LAxis2D {
  static const LAxis2D identity;

  LVector3 x, y;

  constexpr LAxis2D() = default;
  constexpr LAxis2D(const LVector3& px, const LVector3& py) : x(px), y(py) {}

  constexpr LVector3& operator[](int32_t index) {
    if (index == 0) return x;
    if (index == 1) return y;
    // No value is returned after this call, so ThrowVectorIndex must not return.
    ThrowVectorIndex(index);
  }
  // Reuses the indexer above on a copy, and returns by value because a reference would point into
  // that temporary.
  constexpr LVector3 operator[](int32_t index) const { return LAxis2D(*this)[index]; }
  friend constexpr bool operator==(const LAxis2D&, const LAxis2D&) = default;
};

struct LAxis3D {
  static const LAxis3D identity;

  LVector3 x, y, z;

  constexpr LAxis3D() = default;
  constexpr LAxis3D(const LVector3& right, const LVector3& up, const LVector3& forward)
      : x(right), y(up), z(forward) {}

  constexpr LVector3& operator[](int32_t index) {
    if (index == 0) return x;
    if (index == 1) return y;
    if (index == 2) return z;
    ThrowVectorIndex(index);
  }
  constexpr LVector3 operator[](int32_t index) const { return LAxis3D(*this)[index]; }
  friend constexpr bool operator==(const LAxis3D&, const LAxis3D&) = default;

  // Projects the vector onto each axis. LocalToWorld undoes this only if the axes have length one
  // and are perpendicular. With x = (0, 0, 1), y = (0, 1, 0) and z = (-1, 0, 0), the vector (2, 3,
  // 4) becomes (4, 3, -2), and LocalToWorld turns that back into (2, 3, 4).
  constexpr LVector3 WorldToLocal(const LVector3& vec) const {
    return {LVector3::Dot(x, vec), LVector3::Dot(y, vec), LVector3::Dot(z, vec)};
  }
  constexpr LVector3 LocalToWorld(const LVector3& vec) const { return x * vec.x + y * vec.y + z * vec.z; }
};

// Defined outside the structs, as a type is still incomplete within its own definition.
inline constexpr LAxis2D LAxis2D::identity{LVector3::right, LVector3::up};
inline constexpr LAxis3D LAxis3D::identity{LVector3::right, LVector3::up, LVector3::forward};

// A point of a curve as stored in content.
struct LPoint {
  LFloat x, y, z;

  constexpr LVector3 ToLVector3() const { return {x, y, z}; }
};

}  // namespace Lockstep::Math
