// Tests of a capsule against both kinds of boxes. All four take the same steps and differ in what they
// report.
#include "collision/ClosestPoints.h"
#include "collision/Intersections.h"
#include "collision/Overlaps.h"

namespace Lockstep::Collision::Utils {

namespace {

enum class Part { None, End, Side };

struct Contact {
  Part part = Part::None;
  // Part::End: `end` is the centre of the end sphere that touches the box, `dist` its squared distance from
  // the box. Part::Side: `dist` is the position at which the capsule's side meets the box, from 0 at end a to
  // 1 at end b.
  LVector3 end;
  LFloat dist;
  // The contact's point on the box; for Part::Side in the box's own frame. Without a contact it is the point
  // closest to end b.
  LVector3 point;

  // For Part::Side the line may meet the box only beyond end b, which is no contact.
  bool Touches() const { return part == Part::End || (part == Part::Side && dist <= LFloat::one); }
};

LVector3 Center(const AABB& box) {
  return box.c();
}
LVector3 Center(const OBB& box) {
  return box.c;
}
LVector3 HalfSize(const AABB& box) {
  return box.r();
}
LVector3 HalfSize(const OBB& box) {
  return box.e;
}
LFloat SqDist(const LVector3& p, const AABB& box, LVector3& closest) {
  return SqDistPointAABB(p, box, closest);
}
LFloat SqDist(const LVector3& p, const OBB& box, LVector3& closest) {
  return SqDistPointOBBEx(p, box, closest);
}

// Casts a ray at the box along the capsule's side that faces the box's centre, from end a towards end b.
bool SideMeets(const LVector3& a, const LVector3& axis, LFloat r, const LVector3& center, const AABB& box,
               LFloat& t, LVector3& point) {
  const LVector3 dir = axis.normalized();
  const LVector3 toCenter = center - a;
  const LVector3 side = (toCenter - dir * LMath::Dot(dir, toCenter)).normalized();
  return IntersectRayAABB(a + side * r, axis, box, t, point);
}
bool SideMeets(const Capsule& capsule, const AABB& box, LFloat& t, LVector3& point) {
  return SideMeets(capsule.a(), capsule.b() - capsule.a(), capsule.r, box.c(), box, t, point);
}
bool SideMeets(const Capsule& capsule, const OBB& box, LFloat& t, LVector3& point) {
  return SideMeets(box.ToFrame(capsule.a()), box.u.WorldToLocal(capsule.b() - capsule.a()), capsule.r, box.c,
                   box.ToAABB(), t, point);
}

template <class Box>
Contact FindContact(const Box& box, const Capsule& capsule) {
  Contact contact;
  const LFloat reach = capsule.GetBoundsSphereRadius() + HalfSize(box).magnitude();
  if (reach * reach < (Center(box) - capsule.c).sqrMagnitude()) return contact;

  const LFloat r2 = capsule.r * capsule.r;
  for (const LVector3& end : {capsule.a(), capsule.b()}) {
    const LFloat sqDist = SqDist(end, box, contact.point);
    if (sqDist > r2) continue;
    contact.part = Part::End;
    contact.end = end;
    contact.dist = sqDist;
    return contact;
  }

  LFloat t;
  LVector3 point;
  if (SideMeets(capsule, box, t, point)) {
    contact.part = Part::Side;
    contact.dist = t;
    contact.point = point;
  }
  return contact;
}

// `contact.point` is in world space here.
void Describe(const Contact& contact, const Capsule& capsule, LFloat& dist, LVector3& normal) {
  dist = contact.dist;
  normal = LVector3::zero;
  if (contact.part == Part::End) {
    dist = LMath::Sqrt(contact.dist);
    normal = contact.point - contact.end;
  } else if (contact.part == Part::Side) {
    const LVector3 dir = (capsule.b() - capsule.a()).normalized();
    const LVector3 fromEnd = contact.point - capsule.a();
    normal = fromEnd - dir * LMath::Dot(fromEnd, dir);
  }
}

}  // namespace

bool TestAABBCapsule(const AABB& aabb, const Capsule& capsule, LVector3& point, LFloat& dist) {
  const Contact contact = FindContact(aabb, capsule);
  point = contact.part == Part::None ? LVector3::zero : contact.point;
  dist = contact.dist;
  return contact.Touches();
}

bool TestOBBCapsule(const OBB& obb, const Capsule& capsule) {
  return FindContact(obb, capsule).Touches();
}

bool TestAABBCapsuleEx(const AABB& aabb, const Capsule& capsule, LVector3& point, LFloat& dist,
                       LVector3& normal) {
  const Contact contact = FindContact(aabb, capsule);
  point = contact.part == Part::None ? LVector3::zero : contact.point;
  Describe(contact, capsule, dist, normal);
  return contact.Touches();
}

bool TestOBBCapsuleEx(const OBB& obb, const Capsule& capsule, LVector3& point, LFloat& dist,
                      LVector3& normal) {
  Contact contact = FindContact(obb, capsule);
  if (contact.part == Part::Side) contact.point = obb.FromFrame(contact.point);
  point = contact.point;
  Describe(contact, capsule, dist, normal);
  return contact.Touches();
}

}  // namespace Lockstep::Collision::Utils
