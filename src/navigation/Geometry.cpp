/*
 * Fixed-point tests and nearest-point searches in 3D and on the ground plane. The functions share
 * no state and decide sides by the signs of dot and cross products. The 3D ones handle a length or
 * determinant near zero before they divide by it, so degenerate input still gets a defined result.
 */
#include "navigation/Geometry.h"

namespace navigation {
namespace {

constexpr LFloat kZero = LFloat::zero;

// A dot product that rounds each product, not the sum.
constexpr LFloat RoundedDot(const LVector3& a, const LVector3& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}

}  // namespace

// The point must lie in the triangle's plane. The dot products compare the directions of the cross
// products v×w, w×u and u×v: if they agree, the point is inside, whatever the order of the
// corners. A point on a corner gives zeros and counts as inside.
bool GeometryUtil::IsPointInTriangle(const LVector3& point, const LVector3& t1, const LVector3& t2,
                                     const LVector3& t3) {
  const LVector3 u = t1 - point, v = t2 - point, w = t3 - point;
  const LFloat uv = LVector3::Dot(u, v), uw = LVector3::Dot(u, w), vw = LVector3::Dot(v, w);
  if (uw * vw - uv * LVector3::Dot(w, w) < kZero) return false;
  return uv * vw - uw * LVector3::Dot(v, v) >= kZero;
}

bool GeometryUtil::IntersectRayTriangle(const Ray& ray, const LVector3& t1, const LVector3& t2,
                                        const LVector3& t3) {
  const LVector3 edge1 = t2 - t1, edge2 = t3 - t1;
  const LVector3 p = VectorExtension::cross(ray.direction, edge2);
  const LFloat determinant = LVector3::Dot(edge1, p);
  // The ray runs parallel to the plane, so only an origin within the triangle is a hit.
  if (IsZero(determinant)) {
    Plane plane;
    plane.set(t1, t2, t3);
    return plane.testPoint(ray.origin) == PlaneSide::OnPlane && IsPointInTriangle(ray.origin, t1, t2, t3);
  }
  const LFloat inverse = 1 / determinant;
  const LVector3 s = ray.origin - t1;
  const LFloat u = inverse * LVector3::Dot(s, p);
  if (u < kZero || u > LFloat::one) return false;
  const LVector3 q = VectorExtension::cross(s, edge1);
  const LFloat v = inverse * LVector3::Dot(ray.direction, q);
  if (v < kZero || u + v > LFloat::one) return false;
  // A negative distance means that the triangle lies behind the origin.
  return inverse * LVector3::Dot(edge2, q) >= kZero;
}

LFloat GeometryUtil::nearestSegmentPointSquareDistance(LVector3& nearest, const LVector3& start,
                                                       const LVector3& end, const LVector3& point) {
  nearest = start;
  const LVector3 way = end - start;
  const LFloat length2 = RoundedDot(way, way);
  if (length2 > kZero) {
    // From (0,0,0) to (4,0,0), the point (1,2,3) gives 4 / 16 = 0.25, so `nearest` is (1,0,0) and
    // the result 9; the height isn't counted.
    nearest = LVector3::Lerp(start, end, LMath::Clamp01(RoundedDot(way, point - start) / length2));
  }
  return VectorExtension::dst2(nearest, point);
}

// Rules out corner a, corner b, edge ab, corner c and edge ac in turn; the inside and edge bc
// remain. For (0,0), (4,0), (0,4) and p = (3,3), g and h are both 16, which gives the middle of
// bc, (2,2).
LVector2 Utils::ClosestPointOnTriangle(LVector2 a, LVector2 b, LVector2 c, LVector2 p) {
  const LVector2 ab = b - a, ac = c - a;
  const LFloat d1 = LVector2::Dot(ab, p - a), d2 = LVector2::Dot(ac, p - a);
  if (d1 <= kZero && d2 <= kZero) return a;
  const LFloat d3 = LVector2::Dot(ab, p - b), d4 = LVector2::Dot(ac, p - b);
  if (d3 >= kZero && d4 <= d3) return b;
  // A zero d1 needs no division, which would be 0 / 0 if a equals b.
  if (d1 >= kZero && d3 <= kZero && d1 * d4 - d2 * d3 <= kZero)
    return d1 == kZero ? a : a + ab * (d1 / (d1 - d3));
  const LFloat d5 = LVector2::Dot(ab, p - c), d6 = LVector2::Dot(ac, p - c);
  if (d6 >= kZero && d5 <= d6) return c;
  if (d2 >= kZero && d6 <= kZero && d2 * d5 - d1 * d6 <= kZero)
    return d2 == kZero ? a : a + ac * (d2 / (d2 - d6));
  const LFloat g = d4 - d3, h = d5 - d6;
  const bool inside = g < kZero || h < kZero || d3 * d6 - d4 * d5 > kZero;
  if (inside) return p;
  return g == kZero ? b : b + (c - b) * (g / (g + h));
}

LFloat Utils::ClosestPointOnLineFactor(const LVector3& lineStart, const LVector3& lineEnd,
                                       const LVector3& point) {
  const LVector3 way = lineEnd - lineStart;
  const LFloat length2 = way.sqrMagnitude();
  return length2 <= LFloat::EPSILON ? kZero : LVector3::Dot(point - lineStart, way) / length2;
}

LFloat Utils::LineCircleIntersectionFactor(const LVector3& circleCenter, const LVector3& linePoint1,
                                           const LVector3& linePoint2, LFloat radius) {
  const LVector3 way = linePoint2 - linePoint1;
  const LFloat length = way.magnitude();
  if (length <= LFloat::EPSILON) return LFloat::one;
  const LVector3 from = linePoint1 - circleCenter;
  const LFloat along = LVector3::Dot(from, way.normalized());
  const LFloat discriminant = along * along - (from.sqrMagnitude() - radius * radius);
  // From x = -1 to x = 3 with the centre at 0 and radius 2, `along` is -1 and the discriminant 4,
  // so the result is (2 + 1) / 4 = 0.75, at x = 2.
  return (LMath::Sqrt(discriminant) - along) / length;
}

}  // namespace navigation
