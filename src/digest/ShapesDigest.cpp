/*
 * Feeds the results of collision functions on random shapes into a digest. `DigestShapes` builds
 * six shape objects a round, tests them through `BaseShape` and `Utils`, and moves them in
 * between; `DigestGeometry` tests rays, segments, triangles and single points. Both make a `Crowd`
 * of their own from a fixed seed, so neither affects the other. A `Crowd` hands out values from
 * one sequence: a draw that is added, dropped or reordered changes the shapes after it, and with
 * them the hash.
 */
#include "collision/Capsule.h"
#include "collision/ClosestPoints.h"
#include "collision/Intersections.h"
#include "collision/Overlaps.h"
#include "collision/Ray.h"
#include "collision/unused/MovingShapes.h"
#include "digest/Groups.h"

namespace digest {
namespace {

using namespace Lockstep::Collision;
using Lockstep::Math::LQuaternion;

// Random shapes around one place, from points to a few units wide, so that about half of them touch.
class Crowd {
 public:
  explicit Crowd(uint64_t seed) : operands_(seed) {}

  LVector3 Place() { return operands_.Vector3(true) / LFloat(50); }
  // `abs` makes the components non-negative, so that a size added to a low corner gives a high
  // corner. A component may be zero, which makes a flat box.
  LVector3 Size() { return (operands_.Vector3(true) / LFloat(40)).abs(); }
  LFloat Length() { return LMath::Abs(operands_.Usual()) / 50; }
  // One rotation turns the three unit axes, so they stay perpendicular up to rounding.
  LAxis3D Axes() {
    const LQuaternion turn = operands_.Rotation(true);
    return {turn * LVector3::right, turn * LVector3::up, turn * LVector3::forward};
  }

  Sphere MakeSphere() {
    // The center has to be drawn before the radius. Braces evaluate their items from left to
    // right; the parentheses of a call would leave the order of two draws to the compiler.
    const LVector3 center = Place();
    return {center, Length()};
  }
  AABB MakeAABB() {
    // `low` is kept because both corners need it: a low x of -2 and a size of 3 give a box from -2
    // to 1.
    const LVector3 low = Place();
    return {low, low + Size()};
  }
  Capsule MakeCapsule() {
    const LVector3 center = Place();
    // This is a `Place`, not a `Size`: its components keep their signs, so the capsule can point
    // in any direction.
    const LVector3 half = Place();
    return {center, half, Length()};
  }
  OBB MakeOBB() {
    const LVector3 center = Place();
    const LAxis3D axes = Axes();
    return {center, axes, Size()};
  }
  Plane MakePlane() {
    const LVector3 normal = Place().normalized();
    return {normal, Length()};
  }
  Ray MakeRay() {
    const LVector3 origin = Place();
    return {origin, Place().normalized()};
  }

 private:
  Operands operands_;
};

// Moves and rotates a shape before it is tested again.
void Follow(Digest& digest, BaseShape& shape, Crowd& crowd) {
  // The axes are drawn before the new place. Forward and up come from the same rotation, so
  // `UpdateRotation` gets two perpendicular directions. The bound is read after both updates, so
  // the hash shows whether the shape kept it up to date.
  const LAxis3D axes = crowd.Axes();
  shape.UpdatePosition(crowd.Place());
  shape.UpdateRotation(axes.z, axes.y);
  const BoundSphere bound = shape.GetBoundSphere();
  digest.Add(bound.c, bound.r);
}

// Tests ordered pairs, so a and b also meet as b and a, and a shape meets itself. Six shapes give
// 36 pairs, less the skipped ones. Skipped are two shapes of the same kind if that kind is `Plane`
// or comes after it in `EColType`, so the order of that enum matters here.
void Pairs(Digest& digest, std::span<BaseShape* const> shapes) {
  for (const BaseShape* a : shapes) {
    for (const BaseShape* b : shapes) {
      const bool untested = a->ColType() == b->ColType() && a->ColType() >= EColType::Plane;
      if (!untested) digest.Add(BaseShape::TestShapeWithShape(a, b));
    }
  }
}

// Also hashes the results after a miss, as they must be equal too.
void Contacts(Digest& digest, const Sphere& sphere, const AABB& aabb, const Capsule& capsule,
              const OBB& obb) {
  // The calls share these outputs. Where a call leaves one unwritten, the value of the call before
  // goes into the hash, so the order of the calls matters.
  LVector3 point, normal;
  LFloat dist;
  bool hit = Utils::TestAABBCapsule(aabb, capsule, point, dist);
  digest.Add(hit, point, dist);
  hit = Utils::TestAABBCapsuleEx(aabb, capsule, point, dist, normal);
  digest.Add(hit, point, dist, normal);
  hit = Utils::TestOBBCapsuleEx(obb, capsule, point, dist, normal);
  digest.Add(hit, point, dist, normal);
  hit = Utils::TestSphereOBB(sphere, obb, point);
  digest.Add(hit, point);
}

void Moves(Digest& digest, const Sphere& sphere, const AABB& aabb, const Capsule& capsule, const Plane& plane,
           Crowd& crowd) {
  const Sphere other = crowd.MakeSphere();
  const LVector3 way = crowd.Place() * LFloat(3);
  LFloat t, last;
  LVector3 q;
  bool hit = Utils::TestMovingSphereSphere(sphere, way, LFloat::zero, LFloat::one, other, t);
  digest.Add(hit, t);
  // `hDir()` serves only as a second random motion here; the capsule itself isn't tested.
  hit = Utils::TestMovingSphereSphere(sphere, other, way, capsule.hDir(), t);
  digest.Add(hit, t);
  hit = Utils::IntersectMovingSpherePlane(sphere, way, plane, t, q);
  digest.Add(hit, t, q);
  hit = Utils::IntersectMovingSphereAABB(sphere, way, aabb, t);
  digest.Add(hit, t);
  // `MakeAABB` is the only draw among these arguments. With a second one the order of draws, and
  // so the hash, would depend on the compiler.
  hit = Utils::IntersectMovingAABBAABB(aabb, crowd.MakeAABB(), capsule.hDir(), way, t, last);
  digest.Add(hit, t, last);
}

void Rays(Digest& digest, const Ray& ray, const Sphere& sphere, const AABB& aabb, const OBB& obb,
          const Plane& plane) {
  LFloat t;
  LVector3 p;
  bool hit = Utils::IntersectRayAABB(ray.o, ray.d, aabb, t, p);
  digest.Add(hit, t, p);
  hit = Utils::IntersectRayOBB(ray.o, ray.d, obb, t, p);
  digest.Add(hit, t, p);
  hit = Utils::IntersectRaySphere(ray.o, ray.d, sphere, t, p);
  digest.Add(hit, t, p);
  hit = Utils::IntersectRayPlane(ray.o, ray.d * LFloat::f10, plane, t, p);
  digest.Add(hit, t, p);
}

void Lines(Digest& digest, const LVector3& p, const LVector3& q, const LVector3& a, const LVector3& b,
           const LVector3& c, const LVector3& d) {
  LFloat u, v, w, t;
  LVector3 r;
  bool hit = Utils::IntersectSegmentTriangle(p, q, a, b, c, u, v, w, t);
  digest.Add(hit, u, v, w, t);
  hit = Utils::IntersectLineTriangle(p, q, a, b, c, u, v, w);
  digest.Add(hit, u, v, w);
  hit = Utils::IntersectLineQuad(p, q, a, b, c, d, r);
  digest.Add(hit, r);
  hit = Utils::IntersectSegmentCylinder(p, q, a, b, LFloat::two, t);
  digest.Add(hit, t);
  hit = Utils::IntersectSegmentPlane(p, q, a, b, c, t, r);
  digest.Add(hit, t, r);
  // The four faces of the tetrahedron a, b, c, d; each leaves out one corner. Neighbouring faces
  // run along their common edge in opposite directions, such as a to b in the first and b to a in
  // the third, so the normals point all outwards or all inwards, depending on how the random
  // corners lie.
  const Plane planes[] = {Plane(a, b, c), Plane(a, c, d), Plane(a, d, b), Plane(b, d, c)};
  hit = Utils::IntersectSegmentPolyhedron(p, q, planes, u, v);
  digest.Add(hit, u, v);
}

void ClosestPoints(Digest& digest, const LVector3& p, const AABB& aabb, const OBB& obb, const Plane& plane) {
  LVector3 q;
  LFloat sqDist = Utils::SqDistPointAABB(p, aabb, q);
  digest.Add(sqDist, q);
  sqDist = Utils::SqDistPointOBBEx(p, obb, q);
  digest.Add(sqDist, q, Utils::ClosestPtPointPlane(p, plane));
}

void ClosestPoints(Digest& digest, const LVector3& p, const LVector3& a, const LVector3& b, const LVector3& c,
                   const LVector3& d) {
  LFloat s, t, u;
  LVector3 q, r;
  Utils::ClosestPtPointSegment(p, a, b, t, q);
  // `SqDistPointSegment` takes the point last, while `ClosestPtPointSegment` takes it first. All
  // are `LVector3`, so the compiler wouldn't notice a swap. `Barycentric` below also takes it
  // last.
  digest.Add(t, q, Utils::SqDistPointSegment(a, b, p));
  const LFloat sqDist = Utils::ClosestPtSegmentSegment(a, b, c, d, s, t, q, r);
  digest.Add(sqDist, s, t, q, r);
  Utils::Barycentric(a, b, c, p, s, t, u);
  digest.Add(s, t, u, Utils::ClosestPtPointTriangle(p, a, b, c));
  digest.Add(Utils::ClosestPtPointTetrahedron(p, a, b, c, d), Utils::IsConvexQuad(a, b, c, d));
}

}  // namespace

void DigestShapes(Digest& digest) {
  Crowd crowd(6);
  for (int i = 0; i < 20000; ++i) {
    Sphere sphere = crowd.MakeSphere();
    AABB aabb = crowd.MakeAABB();
    Capsule capsule = crowd.MakeCapsule();
    OBB obb = crowd.MakeOBB();
    Plane plane = crowd.MakePlane();
    Ray ray = crowd.MakeRay();
    BaseShape* const shapes[] = {&sphere, &aabb, &capsule, &obb, &plane, &ray};
    Pairs(digest, shapes);
    // Changes the shapes in place, so the second `Pairs` and the calls after it work on the moved
    // shapes.
    for (BaseShape* shape : shapes) Follow(digest, *shape, crowd);
    Pairs(digest, shapes);
    Contacts(digest, sphere, aabb, capsule, obb);
    Moves(digest, sphere, aabb, capsule, plane, crowd);
  }
}

void DigestGeometry(Digest& digest) {
  Crowd crowd(7);
  for (int i = 0; i < 20000; ++i) {
    const Ray ray = crowd.MakeRay();
    const Sphere sphere = crowd.MakeSphere();
    const AABB aabb = crowd.MakeAABB();
    const OBB obb = crowd.MakeOBB();
    const Plane plane = crowd.MakePlane();
    Rays(digest, ray, sphere, aabb, obb, plane);
    // The ray's origin doubles as the random point.
    ClosestPoints(digest, ray.o, aabb, obb, plane);

    LVector3 points[6];
    for (LVector3& point : points) point = crowd.Place();
    const auto& [p, q, a, b, c, d] = points;
    Lines(digest, p, q, a, b, c, d);
    ClosestPoints(digest, p, a, b, c, d);
  }
}

}  // namespace digest
