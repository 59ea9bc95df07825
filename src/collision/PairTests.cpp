// Selects the test for each pair of shape types, and the order of its arguments.
#include <array>
#include <string>

#include "collision/BaseShape.h"
#include "collision/Intersections.h"
#include "collision/NotImplementedError.h"
#include "collision/Overlaps.h"
#include "collision/Ray.h"

namespace Lockstep::Collision {

namespace {

// One overload for each pair of types that has a test. Shapes of different types are always passed in this
// order, shapes of one type in the caller's order.
bool Test(const Sphere& first, const Sphere& second) {
  return Utils::TestSphereSphere(first, second);
}
bool Test(const Sphere& sphere, const AABB& box) {
  return Utils::TestSphereAABB(sphere, box);
}
bool Test(const Sphere& sphere, const Capsule& capsule) {
  return Utils::TestSphereCapsule(sphere, capsule);
}
bool Test(const Sphere& sphere, const OBB& box) {
  // `p` is only there because the box test takes one; its value isn't used.
  LVector3 p;
  return Utils::TestSphereOBB(sphere, box, p);
}
bool Test(const Sphere& sphere, const Plane& plane) {
  return Utils::TestSpherePlane(sphere, plane);
}

bool Test(const AABB& first, const AABB& second) {
  return Utils::TestAABBAABB(first, second);
}
bool Test(const AABB& box, const Capsule& capsule) {
  LVector3 point;
  LFloat dist;
  return Utils::TestAABBCapsule(box, capsule, point, dist);
}
// Converts the axis-aligned box to an `OBB`, so that one box test serves both kinds. The `OBB`
// comes first here, so a call with the `AABB` first arrives with its arguments swapped.
bool Test(const OBB& turned, const AABB& box) {
  return Utils::TestOBBOBB(turned, box.ToOBB());
}
bool Test(const AABB& box, const Plane& plane) {
  return Utils::TestAABBPlane(box, plane);
}

// Hands over the caller's second capsule as the first argument; the tests for two spheres and two
// boxes keep the caller's order.
bool Test(const Capsule& first, const Capsule& second) {
  return Utils::TestCapsuleCapsule(second, first);
}
bool Test(const OBB& box, const Capsule& capsule) {
  return Utils::TestOBBCapsule(box, capsule);
}
bool Test(const Capsule& capsule, const Plane& plane) {
  return Utils::TestCapsulePlane(capsule, plane);
}

bool Test(const OBB& first, const OBB& second) {
  return Utils::TestOBBOBB(first, second);
}
bool Test(const OBB& box, const Plane& plane) {
  return Utils::TestOBBPlane(box, plane);
}

bool Test(const Ray& ray, const Sphere& sphere) {
  LFloat t;
  LVector3 q;
  return Utils::IntersectRaySphere(ray.o, ray.d, sphere, t, q);
}
bool Test(const Ray& ray, const AABB& box) {
  LFloat tmin;
  LVector3 p;
  return Utils::IntersectRayAABB(ray.o, ray.d, box, tmin, p);
}
bool Test(const Ray& ray, const Capsule& capsule) {
  LFloat t;
  return Utils::IntersectRayCapsule(ray.o, ray.d, capsule.a(), capsule.b(), capsule.r, t);
}
bool Test(const Ray& ray, const OBB& box) {
  LFloat tmin;
  LVector3 p;
  return Utils::IntersectRayOBB(ray.o, ray.d, box, tmin, p);
}
bool Test(const Ray& ray, const Plane& plane) {
  LFloat t;
  LVector3 q;
  return Utils::IntersectRayPlane(ray.o, ray.d, plane, t, q);
}

using PairTest = bool (*)(const BaseShape& first, const BaseShape& second);
// One more than `EnumCount`, so that `EnumCount` itself is a valid index into the table and the
// names.
constexpr size_t kKinds = static_cast<size_t>(EColType::EnumCount) + 1;
using PairTable = std::array<std::array<PairTest, kKinds>, kKinds>;

// Picks the test at compile time by asking which call of `Test` would compile. For `Capsule` and
// `Sphere` there is no overload in that order, so the second branch finds `Test(Sphere, Capsule)`
// and swaps the arguments. If both orders existed, the direct one would win.
template <class First, class Second>
constexpr PairTest FindTest() {
  if constexpr (requires(const First& a, const Second& b) { Test(a, b); }) {
    return [](const BaseShape& first, const BaseShape& second) {
      return Test(static_cast<const First&>(first), static_cast<const Second&>(second));
    };
  } else if constexpr (requires(const First& a, const Second& b) { Test(b, a); }) {
    return [](const BaseShape& first, const BaseShape& second) {
      return Test(static_cast<const Second&>(second), static_cast<const First&>(first));
    };
  } else {
    // Leaves the cell null, as for two planes or two rays; `TestWithShape` turns that into an
    // exception.
    return nullptr;
  }
}

// Fills the row of `First`, one cell for each type in `Seconds`. Both indices come from `Kind`, so
// the order of the type list doesn't matter.
template <class First, class... Seconds>
constexpr void FillRow(PairTable& table) {
  ((table[static_cast<size_t>(First::Kind)][static_cast<size_t>(Seconds::Kind)] = FindTest<First, Seconds>()),
   ...);
}

template <class... Shapes>
constexpr PairTable MakeTable() {
  PairTable table{};
  (FillRow<Shapes, Shapes...>(table), ...);
  return table;
}

// A new shape type takes part only once it is listed here, and it needs a `Kind` of its own, or it
// would overwrite another type's cells.
constexpr PairTable kPairTests = MakeTable<Sphere, AABB, Capsule, OBB, Plane, Ray>();

// Indexed by the numeric value of `EColType`, so the names must stay in the order of its
// enumerators.
constexpr const char* kTypeNames[kKinds] = {"Sphere",  "AABB",     "Capsule",  "Cylinder", "OBB",
                                            "ColMesh", "Triangle", "Plane",    "Ray",      "Rect",
                                            "Segment", "Polygon",  "BaseShape"};

// The error names the type that lacks the test: the first one if it has no tests at all, or else the second.
[[noreturn]] void ThrowNotImplemented(EColType first, EColType second) {
  // For two planes the message says that `Plane` lacks `TestWithPlane`. With a `Triangle` first it
  // blames `Triangle` for `TestWithShape`, whatever the second shape is.
  const char* operation = kTypeNames[static_cast<size_t>(first)];
  EColType culprit = second;
  switch (first) {
    case EColType::Triangle:
    case EColType::Rect:
    case EColType::Segment:
    case EColType::Polygon:
    case EColType::EnumCount:
      operation = "Shape";
      culprit = first;
      break;
    case EColType::ColMesh:
      operation = "Mesh";
      break;
    default:
      break;
  }
  throw NotImplementedError(std::string("Lockstep.Collision.") + kTypeNames[static_cast<size_t>(culprit)] +
                            " not implement this TestWith" + operation);
}

}  // namespace

// Chooses the row by this shape and the column by the other. `colType_` must name the real class
// of each object, as the test found there casts to it without a check.
bool BaseShape::TestWithShape(const BaseShape& shape) const {
  const PairTest test = kPairTests[static_cast<size_t>(colType_)][static_cast<size_t>(shape.colType_)];
  if (!test) ThrowNotImplemented(colType_, shape.colType_);
  return test(*this, shape);
}

}  // namespace Lockstep::Collision
