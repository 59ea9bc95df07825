// Which function tests two shapes of given kinds.
#include <gtest/gtest.h>

#include "collision/Capsule.h"
#include "collision/NotImplementedError.h"
#include "collision/Overlaps.h"
#include "collision/Plane.h"
#include "collision/Ray.h"
#include "collision/Sphere.h"
#include "collision/UntestedShapes.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {

// Runs the pairs in both orders, so each kind is tested as the first and as the second shape.
TEST(PairTestsTest, EveryPairOfKindsFindsContactAndMiss) {
  // All of them reach the origin, and nothing near `away`.
  const Sphere sphere(V(0.5, 0, 0), F(1));
  const AABB aabb(V(-1, -1, -1), V(1, 1, 1));
  const Capsule capsule(V(0, 0, 0.5), V(0, 1, 0), F(1));
  const OBB obb(V(0, 0, 0), {V(0.6, 0.8, 0), V(-0.8, 0.6, 0), V(0, 0, 1)}, V(1, 1, 1));
  const Plane plane(V(0, 1, 0), F(0));
  const Ray ray(V(0, 5, 0), V(0, -1, 0));
  // A ray meets a plane only within the length of its direction. The short one ends at y = 4, and
  // this one reaches the plane halfway.
  const Ray longRay(V(0, 5, 0), V(0, -10, 0));
  const BaseShape* const shapes[] = {&sphere, &aabb, &capsule, &obb, &plane, &ray};

  for (const BaseShape* a : shapes) {
    for (const BaseShape* b : shapes) {
      // Two planes or two rays cannot be tested and throw, as a later test shows.
      if (a == b && (a == &plane || a == &ray)) continue;
      const BaseShape* first = a == &ray && b == &plane ? &longRay : a;
      const BaseShape* second = b == &ray && a == &plane ? &longRay : b;
      // Capsules let planes and rays through.
      const bool through =
          (a == &capsule && (b == &plane || b == &ray)) || (b == &capsule && (a == &plane || a == &ray));
      EXPECT_EQ(BaseShape::TestShapeWithShape(first, second), !through)
          << static_cast<int>(a->ColType()) << " with " << static_cast<int>(b->ColType());
    }
  }

  // It lies 60 above the plane and far from the other shapes, so both orders have to miss.
  const Sphere away(V(50, 60, 50), F(1));
  for (const BaseShape* shape : shapes) {
    EXPECT_FALSE(shape->TestWithShape(away));
    EXPECT_FALSE(away.TestWithShape(*shape));
  }
}

// A null pointer in either place gives false instead of an exception.
TEST(PairTestsTest, AMissingShapeTouchesNothing) {
  const Sphere sphere(V(0, 0, 0), F(1));
  EXPECT_FALSE(BaseShape::TestShapeWithShape(&sphere, nullptr));
  EXPECT_FALSE(BaseShape::TestShapeWithShape(nullptr, &sphere));
}

// The first shape passes the call on to the second, in a function named after the first one's
// kind, so the error names the second shape. A first shape without a TestWithShape of its own
// fails before that and is named itself, as with Triangle and BaseShape.
TEST(PairTestsTest, UntestedPairsNameTheShapeAtFault) {
  const AABB box;
  const Cylinder cylinder;
  const struct {
    // References keep the real kind of each shape. The temporaries below live as long as the
    // array, because initialising it with braces extends their lifetime.
    const BaseShape& first;
    const BaseShape& second;
    const char* error;
  } cases[] = {
      {cylinder, box, "Lockstep.Collision.AABB not implement this TestWithCylinder"},
      {box, cylinder, "Lockstep.Collision.Cylinder not implement this TestWithAABB"},
      {ColMesh(), cylinder, "Lockstep.Collision.Cylinder not implement this TestWithMesh"},
      {Triangle(), box, "Lockstep.Collision.Triangle not implement this TestWithShape"},
      {BaseShape(), Triangle(), "Lockstep.Collision.BaseShape not implement this TestWithShape"},
      {OBB(), BaseShape(), "Lockstep.Collision.BaseShape not implement this TestWithOBB"},
      {Capsule(V(0, 0, 0), V(0, 1, 0), F(1)), Segment(V(0, 0, 0), V(0, 1, 0)),
       "Lockstep.Collision.Segment not implement this TestWithCapsule"},
      {Plane(), Plane(), "Lockstep.Collision.Plane not implement this TestWithPlane"},
      {Ray(), Ray(), "Lockstep.Collision.Ray not implement this TestWithRay"},
  };
  for (const auto& [first, second, error] : cases) {
    try {
      first.TestWithShape(second);
      // Reached only if nothing was thrown. An exception of another type is not caught here and
      // fails the test as well.
      ADD_FAILURE() << "no error: " << error;
    } catch (const NotImplementedError& thrown) {
      EXPECT_STREQ(thrown.what(), error);
    }
  }
}

// Near contact, rounding makes some results depend on which box or capsule comes first.
TEST(PairTestsTest, TheOrderOfTheArgumentsIsFixed) {
  Draws draws(3);
  int boxesDiffer = 0;
  int capsulesDiffer = 0;
  // Stops as soon as the order has mattered once for boxes and once for capsules.
  for (int i = 0; i < 200000 && (boxesDiffer == 0 || capsulesDiffer == 0); ++i) {
    const OBB obb = draws.Box(2, 1);
    const LVector3 low = draws.Point(2);
    // Adding an absolute value keeps the minimum at or below the maximum on each axis.
    const AABB aabb(low, low + draws.Point(1).abs());
    const bool turnedFirst = Utils::TestOBBOBB(obb, aabb.ToOBB());
    boxesDiffer += turnedFirst != Utils::TestOBBOBB(aabb.ToOBB(), obb);
    // The turned box is passed first whichever shape receives the call, so both calls give the
    // same answer.
    ASSERT_EQ(obb.TestWithShape(aabb), turnedFirst);
    ASSERT_EQ(aabb.TestWithShape(obb), turnedFirst);

    // Tiny shapes close together make rounding large compared with their distances, so that
    // results near contact can differ.
    const LVector3 centre = draws.Point(0.05);
    const Capsule one(centre, draws.Point(0.05), draws.Between(0, 0.02));
    const LVector3 otherCentre = draws.Point(0.05);
    const Capsule other(otherCentre, draws.Point(0.05), draws.Between(0, 0.02));
    const bool swapped = Utils::TestCapsuleCapsule(other, one);
    capsulesDiffer += swapped != Utils::TestCapsuleCapsule(one, other);
    // Capsules are tested in reverse: the shape that receives the call becomes the second
    // argument.
    ASSERT_EQ(one.TestWithShape(other), swapped);
  }
  // If the order had not mattered in any draw, the assertions above would not show which order is
  // used.
  EXPECT_GT(boxesDiffer, 0);
  EXPECT_GT(capsulesDiffer, 0);
}

}  // namespace Lockstep::Collision
