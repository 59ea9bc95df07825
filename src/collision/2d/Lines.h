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

// If the ray starts inside the box, `tmin` is 0.
bool TestRayAABB(LVector2 o, LVector2 d, LVector2 min, LVector2 max, LFloat& tmin);
// `deg` is clockwise, like the headings of CTransform2D; negate the heading of a COBB.
bool TestRayOBB(LVector2 o, LVector2 d, LVector2 c, LVector2 size, LFloat deg, LFloat& tmin);
// If the ray starts inside the circle, `t` is where it leaves.
bool TestRayCircle(LVector2 cPos, LFloat cR, LVector2 rB, LVector2 rDir, LFloat& t);

// Position along the first line, or -1 without an intersection. End points belong to a segment.
LFloat TestRaySegment(LVector2 o, LVector2 d1, LVector2 p2, LVector2 p3);
LFloat TestSegmentSegment(LVector2 p0, LVector2 p1, LVector2 p2, LVector2 p3);

bool TestRayPolygon(LVector2 o, LVector2 dir, std::span<const LVector2> points);
// Returns the nearest intersection in `point`; unchanged without one.
bool TestRayPolygon(LVector2 o, LVector2 dir, std::span<const LVector2> points, LVector2& point);
bool TestCirclePolygon(LVector2 c, LFloat r, std::span<const LVector2> points);
bool IsPointInPolygon(LVector2 p, std::span<const LVector2> polygon);

// Segments are given by start point and vector to the end. The result is accurate to 1/1000 of the first
// segment.
bool IntersectSegment(LVector2 seg1Src, LVector2 seg1Vec, LVector2 seg2Src, LVector2 seg2Vec,
                      LVector2& interPoint);

}  // namespace Utils
}  // namespace Lockstep::Collision2D
