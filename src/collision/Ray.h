/*
 * Carries a ray as a shape, with origin `o` and direction `d` stored as given, without normalizing
 * `d`.
 */
#pragma once

#include "collision/BaseShape.h"

namespace Lockstep::Collision {

class Ray final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::Ray;

  Ray() : BaseShape(Kind) {}
  Ray(const LVector3& origin, const LVector3& direction) : BaseShape(Kind), o(origin), d(direction) {}

  LVector3 o, d;
};

}  // namespace Lockstep::Collision
