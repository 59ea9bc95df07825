// Fixed-point geometry for path finding. The rounding of each product affects the result, so don't reorder
// the calculations.
#pragma once

#include "math/LMath.h"

namespace navigation {

using Lockstep::Math::LFloat;
using Lockstep::Math::LMath;
using Lockstep::Math::LVector2;
using Lockstep::Math::LVector3;

struct VectorExtension {
  // Rounds each product, while LVector3::Cross rounds only the differences.
  static constexpr LVector3 cross(const LVector3& a, const LVector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  // Squared distance on the ground plane.
  static constexpr LFloat dst2(const LVector3& a, const LVector3& b) {
    return LMath::Sqr(a.x - b.x) + LMath::Sqr(a.z - b.z);
  }
};

enum class PlaneSide { OnPlane = 0, Back = 1, Front = 2 };

struct Plane {
  LVector3 normal;
  LFloat d;

  // For three points on one line, testPoint returns OnPlane for every point.
  void set(const LVector3& point1, const LVector3& point2, const LVector3& point3) {
    normal = VectorExtension::cross(point1 - point2, point2 - point3).normalized();
    d = -LVector3::Dot(point1, normal);
  }
  constexpr PlaneSide testPoint(const LVector3& point) const {
    const LFloat dist = d + LVector3::Dot(normal, point);
    return dist == LFloat::zero  ? PlaneSide::OnPlane
           : dist < LFloat::zero ? PlaneSide::Back
                                 : PlaneSide::Front;
  }
};

struct Ray {
  LVector3 origin, direction;
};

struct GeometryUtil {
  static constexpr LFloat FLOAT_ROUNDING_ERROR = LFloat::EPSILON;
  static constexpr bool IsZero(LFloat value) { return LMath::Abs(value) <= FLOAT_ROUNDING_ERROR; }

  static bool IsPointInTriangle(const LVector3& point, const LVector3& t1, const LVector3& t2,
                                const LVector3& t3);
  // Tends to report a hit: rounding hides small misses, and a triangle of more than 5,000 square units is hit
  // by every ray perpendicular to it.
  static bool IntersectRayTriangle(const Ray& ray, const LVector3& t1, const LVector3& t2,
                                   const LVector3& t3);
  // Finds `nearest` in 3D, but returns the squared distance on the ground plane.
  static LFloat nearestSegmentPointSquareDistance(LVector3& nearest, const LVector3& start,
                                                  const LVector3& end, const LVector3& point);
};

struct Utils {
  // On the ground plane.
  static LVector2 ClosestPointOnTriangle(LVector2 a, LVector2 b, LVector2 c, LVector2 p);
  // Position of the projected point along the line: 0 at the start, 1 at the end, not clamped.
  static LFloat ClosestPointOnLineFactor(const LVector3& lineStart, const LVector3& lineEnd,
                                         const LVector3& point);
  // Position along the line at which it leaves the sphere; if it misses the sphere, the position nearest to
  // the centre.
  static LFloat LineCircleIntersectionFactor(const LVector3& circleCenter, const LVector3& linePoint1,
                                             const LVector3& linePoint2, LFloat radius);
};

}  // namespace navigation
