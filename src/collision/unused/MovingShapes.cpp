/*
 * Computes whether moving spheres and boxes touch something, and in most cases when. Spheres are
 * handled by halving the time interval, by solving for the moment of contact, or by casting the
 * centre's path against an enlarged box. Two boxes are handled by narrowing a time interval axis
 * by axis. The functions share no state and return times through reference parameters, which are
 * meaningful only when the result is true.
 */
#include "collision/unused/MovingShapes.h"

#include "collision/Intersections.h"
#include "collision/Overlaps.h"

namespace Lockstep::Collision::Utils {

bool TestMovingSphereSphere(const Sphere& s0, const LVector3& d, LFloat t0, LFloat t1, const Sphere& s1,
                            LFloat& t) {
  t = LFloat::zero;
  // Refuse negative times: the middle of two is rounded up and may equal `t1`. The first half would then be
  // the whole interval, and the search would never end.
  if (t0 < LFloat::zero || t0 > t1) return false;
  const LFloat mid = (t0 + t1) * LFloat::half;
  // This sphere encloses the moving one during the whole interval, so a miss here rules the
  // interval out. With a path of length 4, times 0 to 1 and radius 1, its radius is 0.5 * 4 + 1 =
  // 3.
  const Sphere swept(s0.c + d * mid, (mid - t0) * d.magnitude() + s0.r);
  if (!TestSphereSphere(swept, s1)) return false;
  if (t1 - t0 < LFloat::INTERVAL_EPSI_LON) {
    t = t0;
    return true;
  }
  // The earlier half goes first, so that the first hit found is the earliest.
  return TestMovingSphereSphere(s0, d, t0, mid, s1, t) || TestMovingSphereSphere(s0, d, mid, t1, s1, t);
}

bool TestMovingSphereSphere(const Sphere& s0, const Sphere& s1, const LVector3& v0, const LVector3& v1,
                            LFloat& t) {
  const LVector3 s = s1.c - s0.c;
  const LVector3 v = v1 - v0;
  const LFloat c = LMath::Dot(s, s) - LMath::Sqr(s1.r + s0.r);
  t = LFloat::zero;
  if (c < LFloat::zero) return true;
  const LFloat a = LMath::Dot(v, v);
  if (a < LFloat::EPSILON) return false;
  const LFloat b = LMath::Dot(v, s);
  // The centres are not getting closer, so spheres that are apart now never meet.
  if (b >= LFloat::zero) return false;
  const LFloat disc = b * b - a * c;
  if (disc < LFloat::zero) return false;
  // The smaller root is the first contact. With s = (10, 0, 0), v = (-2, 0, 0) and radii of 1, a =
  // 4, b = -20 and c = 96, so t = (20 - 4) / 4 = 4.
  t = (-b - LMath::Sqrt(disc)) / a;
  return true;
}

bool IntersectMovingSpherePlane(const Sphere& s, const LVector3& v, const Plane& p, LFloat& t, LVector3& q) {
  t = LFloat::zero;
  q = s.c;
  const LFloat dist = LMath::Dot(p.n, s.c) - p.d;
  if (LMath::Abs(dist) <= s.r) return true;
  const LFloat denom = LMath::Dot(p.n, v);
  if (dist * denom >= LFloat::zero) return false;
  // The radius takes the sign of the centre's side, so contact is on the near side of the plane.
  // With dist = 5, radius 1 and denom = -2, t = (1 - 5) / -2 = 2. The normal must have unit
  // length.
  const LFloat r = dist > LFloat::zero ? s.r : -s.r;
  t = (r - dist) / denom;
  q = s.c + v * t - p.n * r;
  return true;
}

bool TestMovingSpherePlane(const LVector3& a, const LVector3& b, LFloat r, const Plane& p) {
  const LFloat adist = LMath::Dot(a, p.n) - p.d;
  const LFloat bdist = LMath::Dot(b, p.n) - p.d;
  // The distance changes linearly along the path, so without a change of side the nearest point is
  // one of the ends.
  return adist * bdist < LFloat::zero || LMath::Abs(adist) <= r || LMath::Abs(bdist) <= r;
}

bool IntersectMovingSphereAABB(const Sphere& s, const LVector3& d, const AABB& b, LFloat& t) {
  const LVector3 margin(s.r, s.r, s.r);
  LVector3 p;
  if (!IntersectRayAABB(s.c, d, AABB(b.min - margin, b.max + margin), t, p) || t > LFloat::one) return false;

  // Bits of the axes on which `p`, where the path enters the enlarged box, lies below or above the original
  // box.
  int32_t below = 0;
  int32_t above = 0;
  for (int32_t i = 0; i < 3; ++i) {
    if (p[i] < b.min[i]) below |= 1 << i;
    if (p[i] > b.max[i]) above |= 1 << i;
  }
  const int32_t outside = below + above;
  // With at most one bit set, `p` lies over a face, where the enlarged box is exact and `t`
  // stands.
  if ((outside & (outside - 1)) == 0) return true;

  const Segment path(s.c, s.c + d);
  const LVector3 corner = Corner(b, above);
  // Two bits mean an edge, whose ends differ only in the remaining axis: above = 1 and below = 2
  // give corners 5 and 1, an edge along z.
  if (outside != 7) return IntersectSegmentCapsule(path, Corner(b, below ^ 7), corner, s.r, t);
  // Beyond a corner, the three edges that meet there are tried.
  for (int32_t axis : {1, 2, 4}) {
    if (IntersectSegmentCapsule(path, corner, Corner(b, above ^ axis), s.r, t)) return true;
  }
  return false;
}

LVector3 Corner(const AABB& b, int32_t n) {
  return {b[n & 1].x, b[n & 2].y, b[n & 4].z};
}

bool IntersectMovingAABBAABB(const AABB& a, const AABB& b, const LVector3& va, const LVector3& vb,
                             LFloat& tfirst, LFloat& tlast) {
  tfirst = tlast = LFloat::zero;
  if (TestAABBAABB(a, b)) return true;
  const LVector3 v = vb - va;
  tlast = LFloat::one;
  for (int32_t i = 0; i < 3; ++i) {
    const LFloat above = b.min[i] - a.max[i];
    const LFloat below = a.min[i] - b.max[i];
    // The boxes have passed each other on this axis, or never meet on it.
    if (below > LFloat::zero && v[i] <= LFloat::zero) return false;
    if (above > LFloat::zero && v[i] >= LFloat::zero) return false;
    // The boxes overlap on this axis throughout, so it sets no limit, and dividing by zero is
    // avoided.
    if (v[i] == LFloat::zero) continue;
    const bool down = v[i] < LFloat::zero;
    // For a = [0, 1], b = [3, 4] and v = -4 on this axis, contact starts at -2 / -4 = 0.5 and ends
    // at -4 / -4 = 1.
    tfirst = LMath::Max((down ? -above : below) / v[i], tfirst);
    tlast = LMath::Min((down ? below : -above) / v[i], tlast);
    if (tlast < tfirst) return false;
  }
  return true;
}

}  // namespace Lockstep::Collision::Utils
