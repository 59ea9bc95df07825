/*
 * Decides whether shapes touch by comparing squared distances, by projecting boxes onto axes, or
 * by the signs of areas. Most sphere tests first get the closest point or its squared distance
 * from the helpers in ClosestPoints and then compare it with the radius. Tests of boxes look for a
 * direction in which a gap shows and report contact if there is none. No state is kept between
 * calls.
 */
#include "collision/Overlaps.h"

#include "collision/ClosestPoints.h"

namespace Lockstep::Collision::Utils {

namespace {

// Compares squares, which avoids a root; equality counts as contact.
bool Holds(const Sphere& s, const LVector3& p) {
  return (p - s.c).sqrMagnitude() <= s.r * s.r;
}

}  // namespace

bool TestSphereAABB(const Sphere& s, const AABB& b) {
  LVector3 closest;
  return SqDistPointAABB(s.c, b, closest) <= s.r * s.r;
}

bool TestSphereAABB(const Sphere& s, const AABB& b, LVector3& p) {
  ClosestPtPointAABB(s.c, b, p);
  return Holds(s, p);
}

bool TestSphereOBB(const Sphere& s, const OBB& b, LVector3& p) {
  ClosestPtPointOBB(s.c, b, p);
  return Holds(s, p);
}

bool TestSphereTriangle(const Sphere& s, const LVector3& a, const LVector3& b, const LVector3& c,
                        LVector3& p) {
  p = ClosestPtPointTriangle(s.c, a, b, c);
  return Holds(s, p);
}

bool TestSphereCapsule(const Sphere& s, const Capsule& capsule) {
  // A capsule is its axis thickened by its radius, so the sphere's centre may be as far from the
  // axis as both radii together: for 2 and 3, a squared distance of up to 25.
  return SqDistPointSegment(capsule.a(), capsule.b(), s.c) <= LMath::Sqr(s.r + capsule.r);
}

bool TestSpherePlane(const Sphere& s, const Plane& p) {
  // Needs a normal of unit length, as the radius isn't scaled. Abs lets the sphere touch from
  // either side.
  return LMath::Abs(LMath::Dot(s.c, p.n) - p.d) <= s.r;
}

bool TestAABBAABB(const AABB& a, const AABB& b) {
  for (int32_t i = 0; i < 3; ++i) {
    // A gap on a single axis is enough to part the boxes. The strict comparison makes shared faces
    // count as contact.
    if (a.max[i] < b.min[i] || b.max[i] < a.min[i]) return false;
  }
  return true;
}

bool TestAABBPlane(const AABB& b, const Plane& p) {
  const LVector3 c = b.c();
  const LVector3 e = b.max - c;
  const LVector3 n = p.n.abs();
  // The right side is how far the box reaches from its centre along the normal: half extents 1, 2,
  // 3 and the normal (0, 1, 0) give 2. Both sides grow with the normal's length, so it needn't be
  // 1.
  return LMath::Abs(LMath::Dot(p.n, c) - p.d) <= e.x * n.x + e.y * n.y + e.z * n.z;
}

bool TestOBBPlane(const OBB& b, const Plane& p) {
  // Only the normal is turned into the box's axes, to match the half extents. The centre's
  // distance is the same in any frame and is taken in world coordinates.
  const LVector3 n = b.u.WorldToLocal(p.n).abs();
  return LMath::Abs(LMath::Dot(p.n, b.c) - p.d) <= b.e.x * n.x + b.e.y * n.y + b.e.z * n.z;
}

// Searches for a separating axis in a's frame: the axes of both boxes and their cross products.
bool TestOBBOBB(const OBB& a, const OBB& b) {
  LFloat turn[3][3];
  LFloat absTurn[3][3];
  for (int32_t i = 0; i < 3; ++i) {
    for (int32_t j = 0; j < 3; ++j) {
      // Row i, column j: the part of b's axis j along a's axis i.
      turn[i][j] = LMath::Dot(a.u[i], b.u[j]);
      // The margin prevents a false separation by near-parallel edges, whose cross product is mostly rounding
      // error.
      absTurn[i][j] = LMath::Abs(turn[i][j]) + LFloat::EPSILON;
    }
  }
  const LVector3 t = a.u.WorldToLocal(b.c - a.c);

  for (int32_t i = 0; i < 3; ++i) {
    // How far b reaches along a's axis i. The boxes are apart if the centres are further from each
    // other than both reaches.
    const LFloat rb = b.e.x * absTurn[i][0] + b.e.y * absTurn[i][1] + b.e.z * absTurn[i][2];
    if (LMath::Abs(t[i]) > a.e[i] + rb) return false;
  }
  for (int32_t j = 0; j < 3; ++j) {
    const LFloat ra = a.e.x * absTurn[0][j] + a.e.y * absTurn[1][j] + a.e.z * absTurn[2][j];
    // The distance of the centres along b's axis j, from t in a's frame.
    const LFloat distance = LMath::Abs(t.x * turn[0][j] + t.y * turn[1][j] + t.z * turn[2][j]);
    if (distance > ra + b.e[j]) return false;
  }
  for (int32_t i = 0; i < 3; ++i) {
    const int32_t i1 = (i + 1) % 3;
    const int32_t i2 = (i + 2) % 3;
    for (int32_t j = 0; j < 3; ++j) {
      const int32_t j1 = (j + 1) % 3;
      const int32_t j2 = (j + 2) % 3;
      // The axis is the cross product of a's axis i and b's axis j. It is perpendicular to both,
      // so neither box's own extent on that axis counts, only the other two.
      const LFloat ra = a.e[i1] * absTurn[i2][j] + a.e[i2] * absTurn[i1][j];
      const LFloat rb = b.e[j1] * absTurn[i][j2] + b.e[j2] * absTurn[i][j1];
      if (LMath::Abs(t[i2] * turn[i1][j] - t[i1] * turn[i2][j]) > ra + rb) return false;
    }
  }
  return true;
}

bool TestCapsulePlane(const Capsule&, const Plane&) {
  return false;
}

bool TestCapsuleCapsule(const Capsule& capsule1, const Capsule& capsule2) {
  LFloat dist;
  return TestCapsuleCapsule(capsule1, capsule2, dist);
}

bool TestCapsuleCapsule(const Capsule& capsule1, const Capsule& capsule2, LFloat& dist) {
  LFloat s, t;
  LVector3 c1, c2;
  // Returns the squared distance, hence the squared sum of radii below. The parameters and points
  // are not needed here.
  dist = ClosestPtSegmentSegment(capsule1.a(), capsule1.b(), capsule2.a(), capsule2.b(), s, t, c1, c2);
  return dist <= LMath::Sqr(capsule1.r + capsule2.r);
}

// Expects p in the triangle's plane. Compares the normals of the triangles that p forms with the
// edges: if they point the same way, p is inside. The dot products give this without computing a
// cross product.
bool PointInTriangle(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c) {
  const LVector3 pa = a - p;
  const LVector3 pb = b - p;
  const LVector3 pc = c - p;
  const LFloat ab = LMath::Dot(pa, pb);
  const LFloat ac = LMath::Dot(pa, pc);
  const LFloat bc = LMath::Dot(pb, pc);
  // Equals the dot product of pb x pc and pc x pa; the last line does the same with pa x pb.
  if (bc * ac - LMath::Dot(pc, pc) * ab < LFloat::zero) return false;
  return ab * bc - ac * LMath::Dot(pb, pb) >= LFloat::zero;
}

bool TestPointTriangle2D(LVector2 p, LVector2 a, LVector2 b, LVector2 c) {
  // Only the agreement of the three sides matters, so the corners may run in either direction.
  const LFloat side = LMath::Cross2D(p - a, b - a);
  return LMath::SameSign(side, LMath::Cross2D(p - b, c - b)) &&
         LMath::SameSign(side, LMath::Cross2D(p - c, a - c));
}

bool Test2DSegmentSegment(const LVector3& a, const LVector3& b, const LVector3& c, const LVector3& d,
                          LFloat& t, LVector3& p) {
  const LFloat a1 = Signed2DTriArea(a, b, d);
  const LFloat a2 = Signed2DTriArea(a, b, c);
  // c and d must lie strictly on opposite sides of ab. An end that lies on the line gives 0 and
  // doesn't count as crossing.
  if (a1 * a2 >= LFloat::zero) return false;
  const LFloat a3 = Signed2DTriArea(c, d, a);
  // The area of c, d and b follows from the other three, which saves a fourth call.
  const LFloat a4 = a2 + a3 - a1;
  if (a3 * a4 >= LFloat::zero) return false;
  // The areas have opposite signs here, so the divisor can't be 0. With a3 = 1 and a4 = -3, t = 1
  // / 4.
  t = a3 / (a3 - a4);
  p = a + (b - a) * t;
  return true;
}

bool TestShapeShape(const BaseShape&, const BaseShape&) {
  return false;
}

}  // namespace Lockstep::Collision::Utils
