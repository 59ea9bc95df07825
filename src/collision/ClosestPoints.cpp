/*
 * Finds closest points and distances for planes, segments, boxes, rectangles, triangles and
 * tetrahedra, next to a few predicates on areas, edges and sides. The functions keep no state: a
 * result is returned or written through reference parameters. Larger shapes build on smaller ones,
 * as the tetrahedron picks its faces with the plane test and hands them to the triangle search.
 * Boxes and rectangles are solved one axis at a time, by clamping the point's coordinate to the
 * extent on that axis.
 */
#include "collision/ClosestPoints.h"

namespace Lockstep::Collision::Utils {

// The normal need not have unit length, as DistPointPlane divides by its squared length. With n =
// (0, 2, 0), d = 4 and q = (0, 5, 0) the factor is (10 - 4) / 4 = 1.5, and the result is y = 5 -
// 1.5 * 2 = 2, which satisfies n · q = d.
LVector3 ClosestPtPointPlane(const LVector3& q, const Plane& p) {
  return q - DistPointPlane(q, p) * p.n;
}

// Counted in lengths of the normal, so it is a true distance just for a unit normal.
LFloat DistPointPlane(const LVector3& q, const Plane& p) {
  return (LMath::Dot(p.n, q) - p.d) / LMath::Dot(p.n, p.n);
}

void ClosestPtPointSegment(const LVector3& c, const LVector3& a, const LVector3& b, LFloat& t, LVector3& d) {
  const LVector3 ab = b - a;
  // For a segment without length t becomes 0, which makes a the closest point.
  t = LMath::Clamp01(LMath::Dot(c - a, ab) / LMath::Dot(ab, ab));
  d = a + t * ab;
}

LFloat SqDistPointSegment(const LVector3& a, const LVector3& b, const LVector3& c) {
  const LVector3 ab = b - a;
  const LVector3 ac = c - a;
  const LFloat e = LMath::Dot(ac, ab);
  // Also catches a segment without length, where e is 0, so the division by f below isn't reached.
  if (e <= LFloat::zero) return LMath::Dot(ac, ac);
  const LFloat f = LMath::Dot(ab, ab);
  if (e >= f) return (c - b).sqrMagnitude();
  // Pythagoras: the squared distance from a minus the squared part along ab. For a = (0, 0, 0), b
  // = (4, 0, 0) and c = (1, 3, 0) this is 10 - 4 * 4 / 16 = 9.
  return LMath::Dot(ac, ac) - e * e / f;
}

LFloat ClosestPtSegmentSegment(const LVector3& p1, const LVector3& q1, const LVector3& p2, const LVector3& q2,
                               LFloat& s, LFloat& t, LVector3& c1, LVector3& c2) {
  const LVector3 d1 = q1 - p1;
  const LVector3 d2 = q2 - p2;
  const LVector3 r = p1 - p2;
  const LFloat a = LMath::Dot(d1, d1);
  const LFloat e = LMath::Dot(d2, d2);
  const LFloat f = LMath::Dot(d2, r);
  // These are squared lengths, so a very short segment counts as a point too.
  const bool firstIsPoint = a <= LFloat::EPSILON;
  const bool secondIsPoint = e <= LFloat::EPSILON;

  s = t = LFloat::zero;
  if (firstIsPoint && secondIsPoint) {
    c1 = p1;
    c2 = p2;
    return LMath::Dot(r, r);
  }
  if (firstIsPoint) {
    t = LMath::Clamp01(f / e);
  } else {
    const LFloat c = LMath::Dot(d1, r);
    if (secondIsPoint) {
      s = LMath::Clamp01(-c / a);
    } else {
      const LFloat b = LMath::Dot(d1, d2);
      // `denom` is 0 for parallel segments. The division then gives 0 too, the start of the first segment.
      const LFloat denom = a * e - b * b;
      // The closest position on the first segment to the endless line through the second. It is a
      // first guess that has to be corrected if t then falls outside its segment.
      s = LMath::Clamp01((f * b - e * c) / denom);
      t = (f + s * b) / e;
      // Clamping t moves the second point to an end of its segment, so s must be found anew for
      // that end. With p1 = (0, 0, 0), q1 = (2, 0, 0), p2 = (3, 1, 0) and q2 = (3, 5, 0), t is
      // -0.25 and becomes 0; s is 6 / 4, clamped to 1, and the squared distance is 2.
      if (t < LFloat::zero) {
        t = LFloat::zero;
        s = LMath::Clamp01(-c / a);
      } else if (t > LFloat::one) {
        t = LFloat::one;
        s = LMath::Clamp01((b - c) / a);
      }
    }
  }
  const LVector3 on1 = p1 + d1 * s;
  const LVector3 on2 = p2 + d2 * t;
  c1 = on1;
  c2 = on2;
  return (on1 - on2).sqrMagnitude();
}

void ClosestPtPointAABB(const LVector3& p, const AABB& b, LVector3& q) {
  // Clamps to the low corner first: for a box with its corners swapped the result is `b.max`.
  for (int32_t i = 0; i < 3; ++i) q[i] = LMath::Min(LMath::Max(p[i], b.min[i]), b.max[i]);
}

// Sums the squared overshoot of each axis; a point inside adds nothing and is its own closest
// point. For a box from -1 to 1 on all axes, p = (3, 2, 0) gives 4 + 1 = 5 and q = (1, 1, 0).
LFloat SqDistPointAABB(const LVector3& p, const AABB& b, LVector3& q) {
  LFloat sq;
  for (int32_t i = 0; i < 3; ++i) {
    LFloat v = p[i];
    if (v < b.min[i]) {
      sq += LMath::Sqr(b.min[i] - v);
      v = b.min[i];
    }
    if (v > b.max[i]) {
      sq += LMath::Sqr(v - b.max[i]);
      v = b.max[i];
    }
    q[i] = v;
  }
  return sq;
}

void ClosestPtPointOBB(const LVector3& p, const OBB& b, LVector3& q) {
  const LVector3 w = p - b.c;
  q = b.c;
  for (int32_t i = 0; i < 3; ++i) {
    // The dot product is a coordinate in the box's frame, which requires axes of unit length.
    const LFloat dist = LMath::Max(LMath::Min(LMath::Dot(w, b.u[i]), b.e[i]), -b.e[i]);
    q += dist * b.u[i];
  }
}

LFloat SqDistPointOBBEx(const LVector3& p, const OBB& b, LVector3& q) {
  const LVector3 w = p - b.c;
  q = b.c;
  LFloat sq;
  for (int32_t i = 0; i < 3; ++i) {
    LFloat dist = LMath::Dot(w, b.u[i]);
    // Stays zero while the point is within the extent on this axis. With an extent of 2, a
    // coordinate of -3 gives -1, and squaring removes the sign.
    LFloat excess;
    if (dist < -b.e[i]) {
      excess = dist + b.e[i];
      dist = -b.e[i];
    } else if (dist > b.e[i]) {
      excess = dist - b.e[i];
      dist = b.e[i];
    }
    sq += excess * excess;
    q += dist * b.u[i];
  }
  return sq;
}

LFloat SqDistPointOBB(const LVector3& p, const OBB& b) {
  LVector3 closest;
  return SqDistPointOBBEx(p, b, closest);
}

void ClosestPtPointRect(const LVector3& p, const Rect& r, LVector3& q) {
  const LVector3 w = p - r.c;
  q = r.c;
  // A rectangle has two axes, so the part of w along its normal is dropped, which projects p onto
  // the plane.
  for (int32_t i = 0; i < 2; ++i) {
    const LFloat dist = LMath::Max(LMath::Min(LMath::Dot(w, r.u[i]), r.e[i]), -r.e[i]);
    q += dist * r.u[i];
  }
}

// Checks which corner, edge or the inside is nearest to p. The order matters: the edge tests rely
// on the corners before them having been ruled out, and the last step on all edges having been.
LVector3 ClosestPtPointTriangle(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c) {
  constexpr LFloat zero = LFloat::zero;
  const LVector3 ab = b - a;
  const LVector3 ac = c - a;

  const LVector3 ap = p - a;
  const LFloat d1 = LMath::Dot(ab, ap);
  const LFloat d2 = LMath::Dot(ac, ap);
  if (d1 <= zero && d2 <= zero) return a;

  const LVector3 bp = p - b;
  const LFloat d3 = LMath::Dot(ab, bp);
  const LFloat d4 = LMath::Dot(ac, bp);
  if (d3 >= zero && d4 <= d3) return b;

  const LFloat vc = d1 * d4 - d2 * d3;
  // d1 - d3 is the squared length of ab, so the quotient is the position along the edge. For a =
  // (0, 0, 0), b = (4, 0, 0), c = (0, 4, 0) and p = (1, -2, 0) it is 4 / 16, which gives (1, 0,
  // 0).
  if (vc <= zero && d1 >= zero && d3 <= zero) return a + d1 / (d1 - d3) * ab;

  const LVector3 cp = p - c;
  const LFloat d5 = LMath::Dot(ab, cp);
  const LFloat d6 = LMath::Dot(ac, cp);
  if (d6 >= zero && d5 <= d6) return c;

  const LFloat vb = d2 * d5 - d1 * d6;
  if (vb <= zero && d2 >= zero && d6 <= zero) return a + d2 / (d2 - d6) * ac;

  const LFloat va = d3 * d6 - d5 * d4;
  const LFloat toB = d4 - d3;
  const LFloat toC = d5 - d6;
  if (va <= zero && toB >= zero && toC >= zero) return b + toB / (toB + toC) * (c - b);

  // va, vb and vc are the weights of the corners before scaling; dividing by their sum projects p
  // onto the triangle.
  const LFloat k = LFloat::one / (va + vb + vc);
  return a + ab * (vb * k) + ac * (vc * k);
}

bool PointOutsideOfPlane(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c) {
  return LMath::Dot(p - a, LMath::Cross(b - a, c - a)) >= LFloat::zero;
}

LVector3 ClosestPtPointTetrahedron(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c,
                                   const LVector3& d) {
  // The normals of these faces point outwards if d lies on the side that the normal of abc points
  // away from, which callers must ensure. With a = (0, 0, 0), b = (1, 0, 0) and c = (0, 1, 0), d
  // needs a negative z.
  const LVector3* const faces[4][3] = {{&a, &b, &c}, {&a, &c, &d}, {&a, &d, &b}, {&b, &d, &c}};
  // A point inside is outside of no face, so it is returned unchanged.
  LVector3 best = p;
  LFloat bestSq = LFloat::FLT_MAX;
  for (const auto& [f0, f1, f2] : faces) {
    if (!PointOutsideOfPlane(p, *f0, *f1, *f2)) continue;
    const LVector3 q = ClosestPtPointTriangle(p, *f0, *f1, *f2);
    const LFloat sq = (q - p).sqrMagnitude();
    if (sq < bestSq) {
      best = q;
      bestSq = sq;
    }
  }
  return best;
}

// Positive when a, b and c run counterclockwise with x to the right and y up.
LFloat Signed2DTriArea(const LVector3& a, const LVector3& b, const LVector3& c) {
  return (a.x - c.x) * (b.y - c.y) - (a.y - c.y) * (b.x - c.x);
}

LFloat TriArea2D(LFloat x1, LFloat y1, LFloat x2, LFloat y2, LFloat x3, LFloat y3) {
  return (x1 - x2) * (y2 - y3) - (x2 - x3) * (y1 - y2);
}

// Solves for v and w by Cramer's rule. A point off the plane gets the weights of its projection.
// If the corners are on one line, denom is 0 and all the weight goes to a.
void Barycentric(const LVector3& a, const LVector3& b, const LVector3& c, const LVector3& p, LFloat& u,
                 LFloat& v, LFloat& w) {
  const LVector3 ab = b - a;
  const LVector3 ac = c - a;
  const LVector3 ap = p - a;
  const LFloat d00 = LMath::Dot(ab, ab);
  const LFloat d01 = LMath::Dot(ab, ac);
  const LFloat d11 = LMath::Dot(ac, ac);
  const LFloat d20 = LMath::Dot(ap, ab);
  const LFloat d21 = LMath::Dot(ap, ac);
  const LFloat denom = d00 * d11 - d01 * d01;
  v = (d11 * d20 - d01 * d21) / denom;
  w = (d00 * d21 - d01 * d20) / denom;
  u = LFloat::one - v - w;
}

bool IsConvexQuad(const LVector3& a, const LVector3& b, const LVector3& c, const LVector3& d) {
  const LVector3 bd = d - b;
  // The corners a and c must lie strictly on opposite sides of the diagonal bd. The last line asks
  // the same of b and d with ac, so three corners on one line already make the quad not convex.
  if (LMath::Dot(LMath::Cross(bd, a - b), LMath::Cross(bd, c - b)) >= LFloat::zero) return false;
  const LVector3 ac = c - a;
  return LMath::Dot(LMath::Cross(ac, d - a), LMath::Cross(ac, b - a)) < LFloat::zero;
}

int32_t PointFarthestFromEdge(LVector2 a, LVector2 b, std::span<const LVector2> p) {
  const LVector2 e = b - a;
  const LVector2 eperp{-e.y, e.x};
  int32_t best = -1;
  LFloat maxVal = LFloat::FLT_MIN;
  LFloat rightMost = LFloat::FLT_MIN;
  for (size_t i = 1; i < p.size(); ++i) {
    const LFloat dd = LMath::Dot2D(p[i] - a, eperp);
    const LFloat r = LMath::Dot2D(p[i] - a, e);
    // Among equally far points the one farthest along ab wins. Both values are scaled by the
    // length of ab, which doesn't affect the comparison.
    if (dd > maxVal || (dd == maxVal && r > rightMost)) {
      best = static_cast<int32_t>(i);
      maxVal = dd;
      rightMost = r;
    }
  }
  return best;
}

// Equals a · (b × c), since rotating the arguments keeps the value; swapping two of them flips the
// sign.
LFloat ScalarTriple(const LVector3& a, const LVector3& b, const LVector3& c) {
  return LMath::Dot(b, LMath::Cross(c, a));
}

AABB Union(const AABB& b, const LVector3& p) {
  return Union(b, AABB(p, p));
}

AABB Union(const AABB& b, const AABB& b2) {
  AABB all;
  for (int32_t i = 0; i < 3; ++i) {
    all.min[i] = LMath::Min(b.min[i], b2.min[i]);
    all.max[i] = LMath::Max(b.max[i], b2.max[i]);
  }
  return all;
}

}  // namespace Lockstep::Collision::Utils
