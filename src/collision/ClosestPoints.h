// Closest points, distances and small predicates. Distances are squared. For degenerate input, such as a
// segment without length, a division by zero gives zero. Don't reorder calculations, as that changes how
// results are rounded.
#pragma once

#include <span>

#include "collision/OBB.h"
#include "collision/Plane.h"
#include "collision/UntestedShapes.h"

namespace Lockstep::Collision::Utils {

LVector3 ClosestPtPointPlane(const LVector3& q, const Plane& p);
// Positive on the side that the normal points to; not squared.
LFloat DistPointPlane(const LVector3& q, const Plane& p);

// `t` goes from 0 at a to 1 at b, and `d` is the point there.
void ClosestPtPointSegment(const LVector3& c, const LVector3& a, const LVector3& b, LFloat& t, LVector3& d);
// Squared distance of c from the segment ab.
LFloat SqDistPointSegment(const LVector3& a, const LVector3& b, const LVector3& c);
LFloat ClosestPtSegmentSegment(const LVector3& p1, const LVector3& q1, const LVector3& p2, const LVector3& q2,
                               LFloat& s, LFloat& t, LVector3& c1, LVector3& c2);

LFloat SqDistPointAABB(const LVector3& p, const AABB& b, LVector3& q);
void ClosestPtPointOBB(const LVector3& p, const OBB& b, LVector3& q);
LFloat SqDistPointOBBEx(const LVector3& p, const OBB& b, LVector3& q);

LVector3 ClosestPtPointTriangle(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c);
// True if p is on the plane, or on the side to which the normal of abc points.
bool PointOutsideOfPlane(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c);
LVector3 ClosestPtPointTetrahedron(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c,
                                   const LVector3& d);

void Barycentric(const LVector3& a, const LVector3& b, const LVector3& c, const LVector3& p, LFloat& u,
                 LFloat& v, LFloat& w);
bool IsConvexQuad(const LVector3& a, const LVector3& b, const LVector3& c, const LVector3& d);
LFloat ScalarTriple(const LVector3& a, const LVector3& b, const LVector3& c);

// ---- Nothing in the program calls these.
void ClosestPtPointAABB(const LVector3& p, const AABB& b, LVector3& q);
LFloat SqDistPointOBB(const LVector3& p, const OBB& b);
void ClosestPtPointRect(const LVector3& p, const Rect& r, LVector3& q);
// Twice the signed area, seen along z.
LFloat Signed2DTriArea(const LVector3& a, const LVector3& b, const LVector3& c);
LFloat TriArea2D(LFloat x1, LFloat y1, LFloat x2, LFloat y2, LFloat x3, LFloat y3);
// Index of the point farthest to the left of the edge ab. The first point is never considered; -1 without
// others.
int32_t PointFarthestFromEdge(LVector2 a, LVector2 b, std::span<const LVector2> p);
AABB Union(const AABB& b, const LVector3& p);
AABB Union(const AABB& b, const AABB& b2);

}  // namespace Lockstep::Collision::Utils
