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

// From inside the box: tmin 0 and the origin. After a miss `p` is the origin.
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
// The plane through d, e and f.
bool IntersectSegmentPlane(const LVector3& a, const LVector3& b, const LVector3& d, const LVector3& e,
                           const LVector3& f, LFloat& t, LVector3& q);
// Only from the side that the normal of abc points to; u, v and w are the weights of a, b and c.
bool IntersectSegmentTriangle(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                              const LVector3& c, LFloat& u, LFloat& v, LFloat& w, LFloat& t);
bool IntersectLineTriangle(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                           const LVector3& c, LFloat& u, LFloat& v, LFloat& w);
// A convex quad, corners in order.
bool IntersectLineQuad(const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
                       const LVector3& c, const LVector3& d, LVector3& r);
// The axis runs from p to q; the ends are closed.
bool IntersectSegmentCylinder(const LVector3& sa, const LVector3& sb, const LVector3& p, const LVector3& q,
                              LFloat r, LFloat& t);
// The polyhedron lies behind all planes, whose normals point outward; [tfirst, tlast] is the part of the
// segment inside it.
bool IntersectSegmentPolyhedron(const LVector3& a, const LVector3& b, std::span<const Plane> p,
                                LFloat& tfirst, LFloat& tlast);

}  // namespace Lockstep::Collision::Utils
