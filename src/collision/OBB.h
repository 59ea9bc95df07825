// A box with its own axes.
#pragma once

#include "collision/AABB.h"

namespace Lockstep::Collision {

class OBB final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::OBB;

  // All three axes are zero until set.
  OBB() : BaseShape(Kind) {}
  OBB(const LVector3& center, const LAxis3D& axes, const LVector3& halfExtents)
      : BaseShape(Kind), c(center), u(axes), e(halfExtents) {}

  BoundSphere GetBoundSphere() const override { return {c, e.magnitude()}; }
  void UpdatePosition(const LVector3& targetPos) override { c = targetPos; }
  // `u.x` points to the owner's left, not to the right as usual, but the box covers the same volume.
  void UpdateRotation(const LVector3& forward, const LVector3& up) override {
    u = {LMath::Cross(forward, up), up, forward};
  }

  // The box as seen along its own axes, with the same centre.
  AABB ToAABB() const { return {c - e.abs(), c + e.abs()}; }
  LVector3 ToFrame(const LVector3& point) const { return c + u.WorldToLocal(point - c); }
  LVector3 FromFrame(const LVector3& point) const { return c + u.LocalToWorld(point - c); }

  LVector3 c;
  LAxis3D u;
  LVector3 e;
};

inline OBB AABB::ToOBB() const {
  return {c(), LAxis3D::identity, r()};
}

inline AABB AABB::FromOBB(const OBB& obb) {
  return obb.ToAABB();
}

}  // namespace Lockstep::Collision
