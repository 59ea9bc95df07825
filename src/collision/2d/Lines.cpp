/*
 * Answers hit and position queries for rays, segments, boxes, circles and polygons in fixed point.
 * Ray and segment tests solve the same pair of line equations and then restrict the two
 * parameters, while the polygon tests walk their edges through one shared loop. IsPointInPolygon
 * and IntersectSegment instead multiply raw values and divide afterwards. No state is kept between
 * calls.
 */
#include "collision/2d/Lines.h"

namespace Lockstep::Collision2D::Utils {
namespace {

namespace Wrap = Math::Wrap;

// Computes t and u so that o + d * t equals p + s * u; false for parallel lines.
bool Cross(LVector2 o, LVector2 d, LVector2 p, LVector2 s, LFloat& t, LFloat& u) {
  const LFloat denom = LMath::Cross2D(d, s);
  if (LMath::Abs(denom) < LFloat::EPSILON) return false;
  // Crossing the equation with s removes u, and crossing it with d removes t, so both results
  // share denom.
  t = LMath::Cross2D(p - o, s) / denom;
  u = LMath::Cross2D(p - o, d) / denom;
  return true;
}

bool IsFraction(LFloat t) {
  return t >= LFloat::zero && t <= LFloat::one;
}

// Calls edge(start, end) for each edge until it returns true; returns whether it did.
template <class F>
bool AnyEdge(std::span<const LVector2> points, F&& edge) {
  for (size_t i = 0; i < points.size(); ++i) {
    // The last point pairs with the first; a single point gives one edge of length zero.
    if (edge(points[i], points[i + 1 < points.size() ? i + 1 : 0])) return true;
  }
  return false;
}

// The product of the raw values, without scaling it back.
int64_t Product(LFloat a, LFloat b) {
  return Wrap::Multiply(a._val, b._val);
}

}  // namespace

bool TestRayAABB(LVector2 o, LVector2 d, LVector2 min, LVector2 max, LFloat& tmin) {
  tmin = LFloat::zero;
  LFloat tmax = LFloat::FLT_MAX;
  for (int32_t axis = 0; axis < 2; ++axis) {
    // A ray parallel to these two sides never crosses them, so its start alone decides, and the
    // division below is skipped.
    if (LMath::Abs(d[axis]) < LFloat::EPSILON) {
      if (o[axis] < min[axis] || o[axis] > max[axis]) return false;
      continue;
    }
    const LFloat ood = 1 / d[axis];
    const LFloat t1 = ood * (min[axis] - o[axis]);
    const LFloat t2 = ood * (max[axis] - o[axis]);
    // Keeps the latest entry and the earliest exit. From (-3, 0) along (1, 0), a box from -1 to 1
    // gives 2 and 4 on x, so tmin becomes 2. A box behind the ray has a negative exit, which is
    // below the initial tmin of 0.
    tmin = LMath::Max(tmin, LMath::Min(t1, t2));
    tmax = LMath::Min(tmax, LMath::Max(t1, t2));
    if (tmin > tmax) return false;
  }
  return true;
}

bool TestRayOBB(LVector2 o, LVector2 d, LVector2 c, LVector2 size, LFloat deg, LFloat& tmin) {
  // In the box's frame its centre is the origin and its sides are aligned. Turning keeps lengths,
  // so tmin also holds for the original ray.
  return TestRayAABB((o - c).Rotate(deg), d.Rotate(deg), -size, size, tmin);
}

bool TestRayCircle(LVector2 cPos, LFloat cR, LVector2 rB, LVector2 rDir, LFloat& t) {
  const LVector2 m = rB - cPos;
  const LFloat a = LVector2::Dot(rDir, rDir);
  const LFloat b = 2 * LVector2::Dot(m, rDir);
  const LFloat c = LVector2::Dot(m, m) - cR * cR;
  // With radius 1 at the origin and a ray from (-3, 0) along (1, 0), a = 1, b = -6 and c = 8, so
  // disc is 4 and t becomes 2.
  const LFloat disc = b * b - c * (4 * a);
  if (disc < LFloat::zero) return false;
  const LFloat s = LMath::Sqrt(disc);
  const LFloat t1 = (-b - s) / (2 * a);
  const LFloat t2 = (-b + s) / (2 * a);
  if (t1 < LFloat::zero && t2 < LFloat::zero) return false;
  t = t1 < LFloat::zero ? t2 : t1;
  return true;
}

LFloat TestRaySegment(LVector2 o, LVector2 d1, LVector2 p2, LVector2 p3) {
  LFloat t, u;
  return Cross(o, d1, p2, p3 - p2, t, u) && t >= LFloat::zero && IsFraction(u) ? t : LFloat::negOne;
}

LFloat TestSegmentSegment(LVector2 p0, LVector2 p1, LVector2 p2, LVector2 p3) {
  const LFloat t = TestRaySegment(p0, p1 - p0, p2, p3);
  // The -1 of a miss passes this comparison too and is returned as it is.
  return t <= LFloat::one ? t : LFloat::negOne;
}

bool TestRayPolygon(LVector2 o, LVector2 dir, std::span<const LVector2> points) {
  return AnyEdge(points,
                 [&](LVector2 a, LVector2 b) { return TestRaySegment(o, dir, a, b) >= LFloat::zero; });
}

bool TestRayPolygon(LVector2 o, LVector2 dir, std::span<const LVector2> points, LVector2& point) {
  LFloat best = LFloat::FLT_MAX;
  // The callback returns false even after a hit, because a later edge may be nearer.
  AnyEdge(points, [&](LVector2 a, LVector2 b) {
    const LFloat t = TestRaySegment(o, dir, a, b);
    if (t >= LFloat::zero) best = LMath::Min(best, t);
    return false;
  });
  if (best == LFloat::FLT_MAX) return false;
  point = o + dir * best;
  return true;
}

bool TestCirclePolygon(LVector2 c, LFloat r, std::span<const LVector2> points) {
  const LFloat r2 = r * r;
  const auto touches = [&](LVector2 a, LVector2 b) {
    const LVector2 e = b - a;
    // Clamping keeps the nearest point on the edge: for a = (0, 0), b = (4, 0) and c = (6, 0), 1.5
    // becomes 1, which selects b.
    const LFloat along = LMath::Clamp01(LVector2::Dot(e, c - a) / e.sqrMagnitude());
    return r2 >= (a + e * along - c).sqrMagnitude();
  };
  // The second test finds a circle that lies wholly inside and so reaches no edge.
  return AnyEdge(points, touches) || IsPointInPolygon(c, points);
}

bool IsPointInPolygon(LVector2 p, std::span<const LVector2> polygon) {
  if (polygon.empty()) return false;
  LVector2 min = polygon[0];
  LVector2 max = polygon[0];
  for (LVector2 point : polygon) {
    min.Min(point);
    max.Max(point);
  }
  if (p.x < min.x || p.x > max.x || p.y < min.y || p.y > max.y) return false;
  bool inside = false;
  AnyEdge(polygon, [&](LVector2 a, LVector2 b) {
    // Only edges with ends on different sides of p's height count. A vertex exactly at that height
    // counts as above p for neither edge, so an outline passing through it toggles once. Level
    // edges are skipped, which keeps the divisor below from being zero.
    if ((p.y < a.y) == (p.y < b.y)) return false;
    // A raw product divided by a raw difference is a raw value again. For a = (4, 4), b = (0, 0)
    // and p = (1, 2) the offset is 2, so the edge lies to the right of p.
    const int64_t offset = Wrap::Divide(Product(a.x - b.x, p.y - b.y), (a.y - b.y)._val);
    if (p.x < b.x + LFloat::FromRaw(offset)) inside = !inside;
    return false;
  });
  return inside;
}

bool IntersectSegment(LVector2 seg1Src, LVector2 seg1Vec, LVector2 seg2Src, LVector2 seg2Vec,
                      LVector2& interPoint) {
  interPoint = LVector2::zero;
  const auto cross = [](LVector2 a, LVector2 b) {
    return Wrap::Subtract(Product(a.x, b.y), Product(a.y, b.x));
  };
  const int64_t denom = cross(seg1Vec, seg2Vec);
  if (denom == 0) return false;
  const bool pos = denom > 0;
  const LVector2 way = seg1Src - seg2Src;
  const int64_t sN = cross(seg1Vec, way);
  const int64_t tN = cross(seg2Vec, way);
  if ((sN < 0) == pos || (tN > denom) == pos || (sN > denom) == pos || (tN < 0) == pos) return false;

  // The position is held in thousandths. For (0, 0) with vector (4, 0) and (1, -1) with vector (0,
  // 2), tN / denom is 2 / 8, so t is 250 and the point is (1, 0).
  const int64_t t = Wrap::Divide(Wrap::Multiply<int64_t>(tN, 1000), denom);
  const auto move = [t](LFloat from, LFloat vec) {
    return Math::Narrow(from + LFloat::FromRaw(Wrap::Multiply(t, vec._val) / 1000));
  };
  interPoint = {move(seg1Src.x, seg1Vec.x), move(seg1Src.y, seg1Vec.y)};
  return true;
}

}  // namespace Lockstep::Collision2D::Utils
