// The points x with Dot(n, x) = d.
#pragma once

#include "collision/BaseShape.h"

namespace Lockstep::Collision {

class Plane final : public BaseShape {
 public:
  static constexpr EColType Kind = EColType::Plane;

  Plane() : BaseShape(Kind) {}
  Plane(const LVector3& normal, LFloat offset) : BaseShape(Kind), n(normal), d(offset) {}
  // `d` is computed from `n`, so `n` must stay declared before it: members are initialized in that
  // order. Swapping `b` and `c` flips the normal.
  Plane(const LVector3& a, const LVector3& b, const LVector3& c)
      : BaseShape(Kind), n(LMath::Cross(b - a, c - a).normalized()), d(LMath::Dot(n, a)) {}

  LVector3 n;
  LFloat d;
};

}  // namespace Lockstep::Collision
