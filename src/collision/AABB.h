// A box aligned to the world's axes. Include collision/OBB.h for conversions.
#pragma once

#include "collision/BaseShape.h"
#include "math/LMatrix33.h"

namespace Lockstep::Collision {

class OBB;

class AABB final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::AABB;

  AABB() : BaseShape(Kind) {}
  AABB(const LVector3& low, const LVector3& high) : BaseShape(Kind), min(low), max(high) {}

  // Centre and half size; an odd raw extent loses half a unit in each.
  LVector3 c() const { return (min + max) * LFloat::half; }
  LVector3 r() const { return (max - min) * LFloat::half; }
  // 0 is min, every other index max.
  LVector3& operator[](int32_t index) { return index == 0 ? min : max; }
  const LVector3& operator[](int32_t index) const { return index == 0 ? min : max; }

  BoundSphere GetBoundSphere() const override { return {c(), (max - min).magnitude() * LFloat::half}; }
  void UpdatePosition(const LVector3& targetPos) override {
    const LVector3 half = r();
    min = targetPos - half;
    max = targetPos + half;
  }
  // The bounds after a turn by `m` about the centre and a move by `t`.
  void UpdateAABB(const LMatrix33& m, const LVector3& t);

  OBB ToOBB() const;
  // Ignores the box's rotation: returns the bounds in the box's own frame.
  static AABB FromOBB(const OBB& obb);

  LFloat SurfaceArea() const;
  // Index of the longest axis; the last one if several are equal.
  int32_t MaximumExtent() const;

  LVector3 min, max;
};

}  // namespace Lockstep::Collision
