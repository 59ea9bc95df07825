// Unused: battles test shapes where they stand, with collision/PairTests.h.
// Whether and when shapes with constant speed meet during one step. Time goes from 0 to 1, the end of the
// step.
#pragma once

#include "collision/AABB.h"
#include "collision/Plane.h"
#include "collision/Sphere.h"

namespace Lockstep::Collision::Utils {

// s0 moves by d, s1 rests; the earliest time within [t0, t1], for 0 <= t0 <= t1.
bool TestMovingSphereSphere(const Sphere& s0, const LVector3& d, LFloat t0, LFloat t1, const Sphere& s1,
                            LFloat& t);
// `t` is the earliest time from 0 on, possibly after the step.
bool TestMovingSphereSphere(const Sphere& s0, const Sphere& s1, const LVector3& v0, const LVector3& v1,
                            LFloat& t);

// `q` is the point of contact; the sphere's centre when they touch at the start or never.
bool IntersectMovingSpherePlane(const Sphere& s, const LVector3& v, const Plane& p, LFloat& t, LVector3& q);
// A sphere of radius r that goes from a to b.
bool TestMovingSpherePlane(const LVector3& a, const LVector3& b, LFloat r, const Plane& p);

// Only hits on faces count: entering over an edge or a corner is a miss.
bool IntersectMovingSphereAABB(const Sphere& s, const LVector3& d, const AABB& b, LFloat& t);
// Bit i of n picks the high side of axis i.
LVector3 Corner(const AABB& b, int32_t n);

// [tfirst, tlast] is the time of the overlap.
bool IntersectMovingAABBAABB(const AABB& a, const AABB& b, const LVector3& va, const LVector3& vb,
                             LFloat& tfirst, LFloat& tlast);

}  // namespace Lockstep::Collision::Utils
