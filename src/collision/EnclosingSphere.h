// A sphere that grows around others, one after the other; their order decides the result.
#pragma once

#include "collision/BaseShape.h"

namespace Lockstep::Collision {

class EnclosingSphere {
 public:
  void Add(const BoundSphere& other) {
    sphere_ = any_ ? Enclose(sphere_, other) : other;
    any_ = true;
  }
  // The default sphere when nothing was added.
  const BoundSphere& Get() const { return sphere_; }

 private:
  static BoundSphere Enclose(const BoundSphere& sphere, const BoundSphere& other) {
    const LVector3 way = other.c - sphere.c;
    const LFloat sqDist = way.sqrMagnitude();
    const LFloat sum = sphere.r + other.r;
    const bool apart = sum * sum <= sqDist;
    if (!apart && LMath::Sqr(sphere.r - other.r) >= sqDist) return other.r > sphere.r ? other : sphere;
    const LFloat r = (sum + LMath::Sqrt(sqDist)) * LFloat::half;
    return {sphere.c + way.normalized() * (r - sphere.r), r};
  }

  BoundSphere sphere_ = BoundSphere::defaultValue;
  bool any_ = false;
};

}  // namespace Lockstep::Collision
