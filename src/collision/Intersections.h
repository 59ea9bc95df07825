// Intersections of rays, segments and lines with shapes. Directions need no unit length unless stated; a
// parameter t means the point origin + direction * t. Output parameters after a miss are the same on every
// client.
#pragma once

#include <span>

#include "collision/OBB.h"
#include "collision/Plane.h"
#include "collision/Sphere.h"
#include "collision/UntestedShapes.h"

namespace Lockstep::Collision::Utils {

// If the ray starts inside the box, `tmin` is 0 and `p` is the origin. After a miss `p` is the origin too.
bool IntersectRayAABB(const LVector3& o, const LVector3& d, const AABB& a, LFloat& tmin, LVector3& p);
// `tmin` is the distance to the hit, not the parameter.
bool IntersectRayOBB(const LVector3& o, const LVector3& d, const OBB& obb, LFloat& tmin, LVector3& p);
// `d` has unit length.
bool IntersectRaySphere(const LVector3& p, const LVector3& d, const Sphere& s, LFloat& t, LVector3& q);
// The ray ends at o + d. A parallel ray hits at its start.
bool IntersectRayPlane(const LVector3& o, const LVector3& d, const Plane& p, LFloat& t, LVector3& q);
// Always false: rays and segments pass through capsules.
bool IntersectRayCapsule(const LVector3& o, const LVector3& d, const LVector3& b, const LVector3& e, LFloat r,
                         LFloat& t);
bool IntersectSegmentCapsule(const Segment& seg, const LVector3& b, const LVector3& e, LFloat r, LFloat& t);

bool IntersectSegmentPlane(const LVector3& a, const LVector3& b, const Plane& p, LFloat& t, LVector3& q);
// Intersects the segment ab with the plane through d, e and f.
bool IntersectSegmentPlane(const LVector3& a, const LVector3& b, const LVector3& d, const LVector3& e,
                           const LVector3& f, LFloat& t, LVector3& q);
// Hits the triangle only from the side to which its normal points; u, v and w are the weights of a, b and c.
bool IntersectSegmentTriangle(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                              const LVector3& c, LFloat& u, LFloat& v, LFloat& w, LFloat& t);
bool IntersectLineTriangle(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                           const LVector3& c, LFloat& u, LFloat& v, LFloat& w);
// Intersects the line pq with the convex quad abcd, whose corners are in order.
bool IntersectLineQuad(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                       const LVector3& c, const LVector3& d, LVector3& r);
// The cylinder's axis runs from p to q; its ends are closed.
bool IntersectSegmentCylinder(const LVector3& sa, const LVector3& sb, const LVector3& p, const LVector3& q,
                              LFloat r, LFloat& t);
// The polyhedron lies behind all planes, whose normals point outward; [tfirst, tlast] is the part of the
// segment inside it.
bool IntersectSegmentPolyhedron(const LVector3& a, const LVector3& b, std::span<const Plane> p,
                                LFloat& tfirst, LFloat& tlast);

}  // namespace Lockstep::Collision::Utils
