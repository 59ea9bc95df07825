/*
 * Computes where rays, segments and lines meet shapes, mostly by narrowing a range of the
 * parameter t or by checking the signs of weights. The functions share no state, and each sets its
 * outputs before it can return, so a miss leaves defined values, though sometimes intermediate
 * ones. Several only convert their input and pass it on: a box with its own axes becomes an
 * upright one in its frame, and a segment becomes a ray whose direction is end minus start, so
 * that t from 0 to 1 covers it.
 */
#include "collision/Intersections.h"

#include "collision/ClosestPoints.h"

namespace Lockstep::Collision::Utils {

namespace {

constexpr LFloat zero = LFloat::zero;
constexpr LFloat one = LFloat::one;

}  // namespace

// Clips the ray against the box's extent on each axis and keeps the range of t that lies within
// all of them. With o.x = -2, d.x = 4 and a box from -1 to 1, x gives 0.25 to 0.75. As tmin starts
// at 0, a box behind the origin is a miss; there is no limit at o + d.
bool IntersectRayAABB(const LVector3& o, const LVector3& d, const AABB& a, LFloat& tmin, LVector3& p) {
  p = o;
  tmin = zero;
  LFloat tmax = LFloat::FLT_MAX;
  for (int32_t i = 0; i < 3; ++i) {
    // A ray parallel to these two faces never crosses them, so the origin alone decides, and the
    // division by zero is avoided.
    if (d[i] == zero) {
      if (o[i] < a.min[i] || o[i] > a.max[i]) return false;
      continue;
    }
    const LFloat ood = 1 / d[i];
    const LFloat t1 = (a.min[i] - o[i]) * ood;
    const LFloat t2 = (a.max[i] - o[i]) * ood;
    // With a negative direction t1 is the far face, hence Min and Max.
    tmin = LMath::Max(tmin, LMath::Min(t1, t2));
    tmax = LMath::Min(tmax, LMath::Max(t1, t2));
    if (tmin > tmax) return false;
  }
  p = o + d * tmin;
  return true;
}

bool IntersectRayOBB(const LVector3& o, const LVector3& d, const OBB& obb, LFloat& tmin, LVector3& p) {
  const LVector3 origin = obb.ToFrame(o);
  LVector3 point;
  const bool hit = IntersectRayAABB(origin, obb.u.WorldToLocal(d), obb.ToAABB(), tmin, point);
  // Replaces the parameter by a length: with a direction of length 2, parameter 3 becomes 6. After
  // a miss the point is still the origin, which gives 0.
  tmin = LVector3::Distance(origin, point);
  p = obb.FromFrame(point);
  return hit;
}

// Solves t * t + 2 * b * t + c = 0, which holds only for a direction of unit length. With the
// centre 5 ahead and radius 3, b = -5, c = 16 and discr = 9, so t = 5 - 3 = 2.
bool IntersectRaySphere(const LVector3& p, const LVector3& d, const Sphere& s, LFloat& t, LVector3& q) {
  const LVector3 m = p - s.c;
  const LFloat b = LMath::Dot(m, d);
  const LFloat c = LMath::Dot(m, m) - s.r * s.r;
  t = zero;
  q = p;
  // The origin is outside and the ray leads away from the centre.
  if (c > zero && b > zero) return false;
  const LFloat discr = b * b - c;
  if (discr < zero) return false;
  // From inside the sphere the nearer root is negative; the clamp makes the origin the hit.
  t = LMath::Max(-b - LMath::Sqrt(discr), zero);
  q = p + d * t;
  return true;
}

bool IntersectRayPlane(const LVector3& o, const LVector3& d, const Plane& p, LFloat& t, LVector3& q) {
  // With p.d = 3, a start at 1 along the normal and a direction that advances 4, t = 0.5. After a
  // miss t keeps its value outside 0 to 1.
  t = (p.d - LMath::Dot(p.n, o)) / LMath::Dot(p.n, d);
  const bool hit = t >= zero && t <= one;
  q = hit ? o + d * t : o;
  return hit;
}

bool IntersectRayCapsule(const LVector3&, const LVector3&, const LVector3&, const LVector3&, LFloat,
                         LFloat& t) {
  t = zero;
  return false;
}

bool IntersectSegmentCapsule(const Segment& seg, const LVector3& b, const LVector3& e, LFloat r, LFloat& t) {
  return IntersectRayCapsule(seg.b, seg.e - seg.b, b, e, r, t);
}

bool IntersectSegmentPlane(const LVector3& a, const LVector3& b, const Plane& p, LFloat& t, LVector3& q) {
  return IntersectRayPlane(a, b - a, p, t, q);
}

bool IntersectSegmentPlane(const LVector3& a, const LVector3& b, const LVector3& d, const LVector3& e,
                           const LVector3& f, LFloat& t, LVector3& q) {
  // The normal needs no unit length, since the plane's offset is scaled by the same factor and t
  // is their quotient.
  const LVector3 n = LMath::Cross(e - d, f - d);
  return IntersectSegmentPlane(a, b, Plane(n, LMath::Dot(n, d)), t, q);
}

bool IntersectSegmentTriangle(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                              const LVector3& c, LFloat& u, LFloat& v, LFloat& w, LFloat& t) {
  const LVector3 ab = b - a;
  const LVector3 ac = c - a;
  const LVector3 qp = p - q;
  t = u = v = w = zero;

  const LVector3 n = LMath::Cross(ab, ac);
  const LFloat den = LMath::Dot(qp, n);
  // Positive only if the segment runs against the normal; parallel segments and those from behind
  // end here.
  if (den <= zero) return false;

  const LVector3 ap = p - a;
  // Here t, v and w are still multiplied by den and are therefore compared with den, which saves
  // the division until the hit is certain. With den = 8, t = 2 becomes 0.25 at the end.
  t = LMath::Dot(ap, n);
  if (t < zero || t > den) return false;

  const LVector3 e = LMath::Cross(qp, ap);
  v = LMath::Dot(ac, e);
  if (v < zero || v > den) return false;
  w = -LMath::Dot(ab, e);
  if (w < zero || v + w > den) return false;

  const LFloat ood = one / den;
  t *= ood;
  v *= ood;
  w *= ood;
  u = one - v - w;
  return true;
}

bool IntersectLineTriangle(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                           const LVector3& c, LFloat& u, LFloat& v, LFloat& w) {
  const LVector3 pq = q - p;
  const LVector3 pa = a - p;
  const LVector3 pb = b - p;
  const LVector3 pc = c - p;
  u = v = w = zero;

  // Each product is proportional to the weight of the corner that it leaves out. All three must
  // not be negative, so a line that passes through the triangle in the opposite direction misses.
  u = ScalarTriple(pq, pc, pb);
  if (u < zero) return false;
  v = ScalarTriple(pq, pa, pc);
  if (v < zero) return false;
  w = ScalarTriple(pq, pb, pa);
  if (w < zero) return false;

  // Scales the weights to a sum of 1: 1, 1 and 2 become 0.25, 0.25 and 0.5.
  const LFloat denom = one / (u + v + w);
  u *= denom;
  v *= denom;
  w *= denom;
  return true;
}

bool IntersectLineQuad(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                       const LVector3& c, const LVector3& d, LVector3& r) {
  const LVector3 pq = q - p;
  const LVector3 pa = a - p;
  const LVector3 m = LMath::Cross(c - p, pq);
  const LFloat v = LMath::Dot(pa, m);
  r = p;

  // The diagonal ac splits the quad. Test only the triangle on the line's side of ac: abc or acd.
  const bool besideB = v >= zero;
  const LVector3& corner = besideB ? b : d;
  const LVector3 pCorner = corner - p;
  // Triangle acd has its third corner on the other side of the diagonal, so the signs of u and w
  // turn around compared with abc.
  const LFloat u = besideB ? -LMath::Dot(pCorner, m) : LMath::Dot(pCorner, m);
  if (u < zero) return false;
  const LFloat w = besideB ? ScalarTriple(pq, pCorner, pa) : ScalarTriple(pq, pa, pCorner);
  if (w < zero) return false;

  // For acd v is negative; its size is the weight of the corner d.
  const LFloat weight = LMath::Abs(v);
  const LFloat denom = one / (w + weight + u);
  r = a * (u * denom) + corner * (weight * denom) + c * (w * denom);
  return true;
}

bool IntersectSegmentCylinder(const LVector3& sa, const LVector3& sb, const LVector3& p, const LVector3& q,
                              LFloat r, LFloat& t) {
  const LVector3 d = q - p;
  const LVector3 m = sa - p;
  const LVector3 n = sb - sa;
  // Positions along the axis are scaled by its length: 0 is the end at p and dd the end at q. Both
  // ends of the segment beyond the same end of the cylinder mean a miss.
  const LFloat md = LMath::Dot(m, d);
  const LFloat nd = LMath::Dot(n, d);
  const LFloat dd = LMath::Dot(d, d);
  t = zero;
  if (md < zero && md + nd < zero) return false;
  if (md > dd && md + nd > dd) return false;

  const LFloat nn = LMath::Dot(n, n);
  const LFloat mn = LMath::Dot(m, n);
  const LFloat a = dd * nn - nd * nd;
  const LFloat k = LMath::Dot(m, m) - r * r;
  // Has the sign of the squared distance of sa from the axis line minus the squared radius:
  // positive means outside the endless cylinder.
  const LFloat c = dd * k - md * md;
  if (a == zero) {
    // The segment is parallel to the axis: it enters through an end, or starts inside.
    if (c > zero) return false;
    if (md < zero) {
      t = -mn / nn;
    } else if (md > dd) {
      t = (nd - mn) / nn;
    }
    return true;
  }

  const LFloat b = dd * mn - nd * md;
  const LFloat discr = b * b - a * c;
  if (discr < zero) return false;
  t = (-b - LMath::Sqrt(discr)) / a;
  if (t < zero || t > one) return false;

  // The side is met before the end at p, so the hit can only be on that end. With md = -2 and nd =
  // 8 the segment reaches its plane at t = 0.25; the last line checks that this point is within
  // the radius.
  if (md + nd * t < zero) {
    if (nd <= zero) return false;
    t = -md / nd;
    return k + t * (mn * 2 + t * nn) <= zero;
  }
  // The same for the end at q, with the distance measured from q.
  if (md + nd * t > dd) {
    if (nd >= zero) return false;
    t = (dd - md) / nd;
    return dd + k - md * 2 + t * ((mn - nd) * 2 + t * nn) <= zero;
  }
  return true;
}

// Cuts the segment at one plane after the other. Without planes the whole segment from 0 to 1
// remains.
bool IntersectSegmentPolyhedron(const LVector3& a, const LVector3& b, std::span<const Plane> p,
                                LFloat& tfirst, LFloat& tlast) {
  const LVector3 d = b - a;
  tfirst = zero;
  tlast = one;
  for (const Plane& plane : p) {
    const LFloat denom = LMath::Dot(plane.n, d);
    // Negative if a lies outside this plane. A parallel segment then stays outside all the way.
    const LFloat dist = plane.d - LMath::Dot(plane.n, a);
    if (denom == zero) {
      if (dist < zero) return false;
      continue;
    }
    const LFloat t = dist / denom;
    // Against the normal the segment enters, otherwise it leaves. Starting 2 outside and moving 8
    // inward gives t = -2 / -8 = 0.25 as the earliest entry.
    if (denom < zero) {
      tfirst = LMath::Max(tfirst, t);
    } else {
      tlast = LMath::Min(tlast, t);
    }
    if (tfirst > tlast) return false;
  }
  return true;
}

}  // namespace Lockstep::Collision::Utils
