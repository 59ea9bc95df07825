// Unused: no collider of a battle is a triangle, and path finding has its own in navigation/Triangle.h.
// A triangle with its plane and bounds.
#pragma once

#include "collision/Plane.h"

namespace Lockstep::Collision {

struct STriangle {
  STriangle(const LVector3& pa, const LVector3& pb, const LVector3& pc) : a(pa), b(pb), c(pc) {
    const Plane plane(a, b, c);
    n = plane.n;
    d = plane.d;
    for (int32_t i = 0; i < 3; ++i) {
      min[i] = LMath::Min(LMath::Min(a[i], b[i]), c[i]);
      max[i] = LMath::Max(LMath::Max(a[i], b[i]), c[i]);
    }
  }

  LVector3 a, b, c;
  LVector3 n;
  LFloat d;
  LVector3 min, max;
};

}  // namespace Lockstep::Collision
