// Whether two shapes touch; shapes that only share a point do. Don't exchange arguments or reorder steps, as
// that changes how results are rounded.
#pragma once

#include "collision/Capsule.h"
#include "collision/OBB.h"
#include "collision/Plane.h"
#include "collision/Sphere.h"

namespace Lockstep::Collision::Utils {

// Inline for speed: the collision world calls it for every pair of colliders.
inline bool TestSphereSphere(const Sphere& a, const Sphere& b) {
  return (a.c - b.c).sqrMagnitude() <= LMath::Sqr(a.r + b.r);
}
bool TestSphereAABB(const Sphere& s, const AABB& b);
// `p` is the other shape's closest point to the sphere's centre, also without contact.
bool TestSphereAABB(const Sphere& s, const AABB& b, LVector3& p);
bool TestSphereOBB(const Sphere& s, const OBB& b, LVector3& p);
bool TestSphereTriangle(const Sphere& s, const LVector3& a, const LVector3& b, const LVector3& c,
                        LVector3& p);
bool TestSphereCapsule(const Sphere& s, const Capsule& capsule);
bool TestSpherePlane(const Sphere& s, const Plane& p);

bool TestAABBAABB(const AABB& a, const AABB& b);
bool TestAABBPlane(const AABB& b, const Plane& p);
bool TestOBBPlane(const OBB& b, const Plane& p);
bool TestOBBOBB(const OBB& a, const OBB& b);
// Capsules pass through planes: always false.
bool TestCapsulePlane(const Capsule& b, const Plane& p);

bool TestCapsuleCapsule(const Capsule& capsule1, const Capsule& capsule2);
// `dist` is the squared distance of the two axes.
bool TestCapsuleCapsule(const Capsule& capsule1, const Capsule& capsule2, LFloat& dist);

// Tests only the capsule's end spheres and the line along its side that faces the box's centre; a box that
// touches another part of the side is missed. `point` is the point of contact. `dist` is the squared distance
// from the centre of the end sphere, or the position on the line from 0 at end a to 1 at end b.
bool TestAABBCapsule(const AABB& aabb, const Capsule& capsule, LVector3& point, LFloat& dist);
bool TestOBBCapsule(const OBB& obb, const Capsule& capsule);
// For sliding along the box: also returns the surface's normal, of any length. If an end sphere touches the
// box, `dist` is the distance from its centre, not squared as above.
bool TestAABBCapsuleEx(const AABB& aabb, const Capsule& capsule, LVector3& point, LFloat& dist,
                       LVector3& normal);
bool TestOBBCapsuleEx(const OBB& obb, const Capsule& capsule, LVector3& point, LFloat& dist,
                      LVector3& normal);

// Points on an edge are inside.
bool PointInTriangle(const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c);
// Points on an edge are outside.
bool TestPointTriangle2D(LVector2 p, LVector2 a, LVector2 b, LVector2 c);
// Tests the segments ab and cd, seen along z. If they don't cross, `t` and the point `p` on ab remain
// unchanged.
bool Test2DSegmentSegment(const LVector3& a, const LVector3& b, const LVector3& c, const LVector3& d,
                          LFloat& t, LVector3& p);
// Always false. Use BaseShape::TestShapeWithShape to test any two shapes.
bool TestShapeShape(const BaseShape& a, const BaseShape& b);

}  // namespace Lockstep::Collision::Utils
