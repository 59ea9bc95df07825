/*
 * Describes a sphere by its center `c` and radius `r`; it is its own bounding sphere, and moving
 * it replaces only the center.
 */
#pragma once

#include "collision/BaseShape.h"

namespace Lockstep::Collision {

class Sphere final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::Sphere;

  Sphere() : BaseShape(Kind) {}
  Sphere(const LVector3& center, LFloat radius) : BaseShape(Kind), c(center), r(radius) {}

  BoundSphere GetBoundSphere() const override { return {c, r}; }
  void UpdatePosition(const LVector3& targetPos) override { c = targetPos; }

  LVector3 c;
  LFloat r;
};

}  // namespace Lockstep::Collision
