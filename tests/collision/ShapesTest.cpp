/*
 * Checks the plain geometry of the collision shapes against values worked out by hand: corners,
 * sizes and axes of boxes, how shapes follow the position and rotation of their owner, and the
 * spheres that enclose them. The tests share no state. They compare exactly, so the roundings of
 * the fixed-point numbers are part of what is expected.
 */
#include <gtest/gtest.h>

#include "collision/Capsule.h"
#include "collision/Sphere.h"
#include "collision/UntestedShapes.h"
#include "collision/unused/STriangle.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {

TEST(AABBTest, AMoveKeepsTheHalfSizeRoundedDown) {
  AABB box(LVector3::zero, RawV(3, 4, 5));
  box.UpdatePosition(LVector3::zero);
  // The size (3, 4, 5) is halved to (1, 2, 2) in raw units, so the box shrinks to (2, 4, 4).
  EXPECT_EQ(box.min, RawV(-1, -2, -2));
  EXPECT_EQ(box.max, RawV(1, 2, 2));
  EXPECT_EQ(AABB(RawV(-3, 0, 0), RawV(0, 0, 3)).c(), RawV(-1, 0, 1));
}

TEST(AABBTest, CornersByIndex) {
  AABB box(V(0, 0, 0), V(1, 1, 1));
  EXPECT_EQ(box[0], box.min);
  EXPECT_EQ(box[-1], box.max);
  box[5] = V(2, 2, 2);
  EXPECT_EQ(box.max, V(2, 2, 2));
}

TEST(AABBTest, SurfaceAndLongestAxis) {
  EXPECT_EQ(AABB(V(0, 0, 0), V(1, 2, 3)).SurfaceArea(), F(22));
  const auto longest = [](const LVector3& size) { return AABB(LVector3::zero, size).MaximumExtent(); };
  EXPECT_EQ(longest(V(3, 1, 2)), 0);
  // In a tie the later axis wins.
  EXPECT_EQ(longest(V(2, 2, 1)), 1);
  EXPECT_EQ(longest(V(1, 1, 1)), 2);
}

TEST(AABBTest, BoundsOfATurnedBox) {
  AABB box(V(1, 1, 1), V(3, 5, 7));
  // A quarter turn about z: x becomes y, y becomes -x.
  box.UpdateAABB({LVector3::up, LVector3::left, LVector3::forward}, V(10, 0, 0));
  // Only the half sizes (1, 2, 3) are turned, to (2, 1, 3). The centre (2, 3, 4) is just shifted
  // to (12, 3, 4).
  EXPECT_EQ(box.min, V(10, 2, 1));
  EXPECT_EQ(box.max, V(14, 4, 7));
}

TEST(ShapesTest, FollowTheirOwner) {
  OBB box;
  box.UpdateRotation(LVector3::forward, LVector3::up);
  EXPECT_EQ(box.u, LAxis3D(LVector3::left, LVector3::up, LVector3::forward));

  Capsule capsule(V(0, 0, 0), V(0, 0, 2), F(0.5));
  capsule.UpdatePosition(V(1, 2, 3));
  capsule.UpdateRotation(LVector3::forward, LVector3::up);
  // hDir keeps its length 2 and now points up, so the ends lie at 2 + 2 and 2 - 2.
  EXPECT_EQ(capsule.a(), V(1, 4, 3));
  EXPECT_EQ(capsule.b(), V(1, 0, 3));
  capsule.hLen(F(1));
  EXPECT_EQ(capsule.hDir(), V(0, 1, 0));
  capsule.hDir(V(3, 4, 0));
  EXPECT_EQ(capsule.hLen(), F(5));
}

TEST(ShapesTest, BoundSpheres) {
  Cylinder cylinder;
  cylinder.a = V(0, 0, 0);
  cylinder.b = V(0, 4, 0);
  cylinder.r = F(1);
  // Boxes get their half diagonal as radius, such as 3 for (1, 2, 2). Capsule and cylinder get
  // half their length plus their own radius, such as 5 + 1 for the capsule.
  const struct {
    const BaseShape& shape;
    LVector3 c;
    LFloat r;
  } cases[] = {
      {Sphere(V(1, 2, 3), F(4)), V(1, 2, 3), F(4)},
      {AABB(V(0, 0, 0), V(2, 4, 4)), V(1, 2, 2), F(3)},
      {OBB(V(1, 1, 1), LAxis3D::identity, V(2, 3, 6)), V(1, 1, 1), F(7)},
      {Capsule(V(1, 1, 1), V(0, 3, 4), F(1)), V(1, 1, 1), F(6)},
      {cylinder, V(0, 2, 0), F(3)},
      {Plane(V(0, 1, 0), F(5)), V(0, 0, 0), F(0)},
  };
  for (const auto& [shape, c, r] : cases) {
    const BoundSphere bound = shape.GetBoundSphere();
    EXPECT_EQ(bound.c, c);
    EXPECT_EQ(bound.r, r);
  }
}

TEST(ShapesTest, TrianglesKnowTheirPlaneAndBounds) {
  const STriangle triangle(V(0, 2, 0), V(0, 2, 3), V(3, 2, -1));
  EXPECT_EQ(triangle.n, V(0, 1, 0));
  EXPECT_EQ(triangle.d, F(2));
  EXPECT_EQ(triangle.min, V(0, 2, -1));
  EXPECT_EQ(triangle.max, V(3, 2, 3));
}

}  // namespace Lockstep::Collision
