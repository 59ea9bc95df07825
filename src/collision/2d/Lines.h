// Rays, segments and polygons on the ground plane. A parameter t stands for the point origin + direction * t.
// A polygon runs from each point to the next and from the last to the first.
#pragma once

#include <span>

#include "math/LMath.h"

namespace Lockstep::Collision2D {

using Math::LFloat;
using Math::LMath;
using Math::LVector2;

struct Ray2D {
  LVector2 origin;
  LVector2 direction;
};

namespace Utils {

// From inside the box tmin is 0.
bool TestRayAABB(LVector2 o, LVector2 d, LVector2 min, LVector2 max, LFloat& tmin);
// `deg` turns clockwise, as the headings of CTransform2D do; a COBB's own heading goes in negated.
bool TestRayOBB(LVector2 o, LVector2 d, LVector2 c, LVector2 size, LFloat deg, LFloat& tmin);
// From inside the circle `t` is where the ray leaves it.
bool TestRayCircle(LVector2 cPos, LFloat cR, LVector2 rB, LVector2 rDir, LFloat& t);

// The parameter along the first line, or -1 when they don't meet. Ends belong to a segment.
LFloat TestRaySegment(LVector2 o, LVector2 d1, LVector2 p2, LVector2 p3);
LFloat TestSegmentSegment(LVector2 p0, LVector2 p1, LVector2 p2, LVector2 p3);

bool TestRayPolygon(LVector2 o, LVector2 dir, std::span<const LVector2> points);
// The nearest crossing; `point` stays as it is without one.
bool TestRayPolygon(LVector2 o, LVector2 dir, std::span<const LVector2> points, LVector2& point);
bool TestCirclePolygon(LVector2 c, LFloat r, std::span<const LVector2> points);
bool IsPointInPolygon(LVector2 p, std::span<const LVector2> polygon);

// Each segment as its start and the way to its end. The crossing is exact to a thousandth of the first.
bool IntersectSegment(LVector2 seg1Src, LVector2 seg1Vec, LVector2 seg2Src, LVector2 seg2Vec,
                      LVector2& interPoint);

}  // namespace Utils
}  // namespace Lockstep::Collision2D
