/*
 * Tests when moving spheres and boxes first touch another shape. Times are fractions of the given
 * movement, so 1 is its end, and contacts that come later are misses. The cases use round
 * distances and speeds, so that the expected times can be worked out by hand.
 */
#include <gtest/gtest.h>

#include "collision/unused/MovingShapes.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision::Utils {

TEST(MovingShapesTest, Spheres) {
  const Sphere mover(V(0, 0, 0), F(1));
  const Sphere target(V(5, 0, 0), F(1));
  LFloat t;
  // The gap is 5 - 1 - 1 = 3 and the movement is 10, so contact comes at 0.3. An interval that
  // ends at 0.25 is too short for it.
  EXPECT_TRUE(TestMovingSphereSphere(mover, V(10, 0, 0), F(0), F(1), target, t));
  EXPECT_EQ(t, F(0.3));
  EXPECT_FALSE(TestMovingSphereSphere(mover, V(10, 0, 0), F(0), F(0.25), target, t));
  EXPECT_FALSE(TestMovingSphereSphere(mover, V(10, 3, 0), F(0), F(1), Sphere(V(5, -1, 0), F(1)), t));
  // No such interval.
  EXPECT_FALSE(TestMovingSphereSphere(mover, V(10, 0, 0), F(-0.0001), F(1), mover, t));
  // The sphere is tested against itself and would overlap at once, so the miss can only come from
  // the interval, which ends before it begins.
  EXPECT_FALSE(TestMovingSphereSphere(mover, V(10, 0, 0), F(1), F(0), mover, t));

  EXPECT_TRUE(TestMovingSphereSphere(mover, target, V(10, 0, 0), V(0, 0, 0), t));
  EXPECT_EQ(t, F(0.3));
  EXPECT_FALSE(TestMovingSphereSphere(mover, target, V(-10, 0, 0), V(0, 0, 0), t));
  // With equal velocities the gap does not change, so spheres that start apart stay apart.
  EXPECT_FALSE(TestMovingSphereSphere(mover, target, V(1, 2, 3), V(1, 2, 3), t));
  // Spheres that overlap at the start report 0, even though they are moving apart.
  EXPECT_TRUE(TestMovingSphereSphere(mover, Sphere(V(1, 0, 0), F(1)), V(0, 0, 0), V(9, 0, 0), t));
  EXPECT_EQ(t, F(0));
}

TEST(MovingShapesTest, SphereAndPlane) {
  const Plane ground(V(0, 1, 0), F(0));
  LFloat t;
  LVector3 q;
  EXPECT_TRUE(IntersectMovingSpherePlane(Sphere(V(3, 5, 0), F(1)), V(0, -10, 0), ground, t, q));
  // The centre has to fall from 5 to 1, which is 4 of 10 units. q is the point of contact on the
  // plane, not the centre of the sphere.
  EXPECT_EQ(t, F(0.4));
  EXPECT_EQ(q, V(3, 0, 0));
  EXPECT_TRUE(IntersectMovingSpherePlane(Sphere(V(3, -5, 0), F(1)), V(0, 10, 0), ground, t, q));
  EXPECT_EQ(q, V(3, 0, 0));
  EXPECT_FALSE(IntersectMovingSpherePlane(Sphere(V(3, 5, 0), F(1)), V(1, 0, 0), ground, t, q));
  EXPECT_EQ(q, V(3, 5, 0));

  // This overload takes the start and end of the centre. Ending at y = 1 with radius 1 touches the
  // plane and counts.
  EXPECT_TRUE(TestMovingSpherePlane(V(0, 3, 0), V(0, -3, 0), F(1), ground));
  EXPECT_TRUE(TestMovingSpherePlane(V(0, 3, 0), V(0, 1, 0), F(1), ground));
  EXPECT_FALSE(TestMovingSpherePlane(V(0, 3, 0), V(0, 2, 0), F(1), ground));
}

TEST(MovingShapesTest, SphereAndBox) {
  const AABB box(V(0, 0, 0), V(2, 2, 2));
  LFloat t;
  EXPECT_TRUE(IntersectMovingSphereAABB(Sphere(V(-4, 1, 1), F(1)), V(4, 0, 0), box, t));
  // The sphere touches the face x = 0 when its centre is at x = -1, after 3 of 4 units.
  EXPECT_EQ(t, F(0.75));
  EXPECT_FALSE(IntersectMovingSphereAABB(Sphere(V(-4, 1, 1), F(1)), V(2, 0, 0), box, t));
  // Over an edge, and over a corner.
  EXPECT_FALSE(IntersectMovingSphereAABB(Sphere(V(-4, -0.5, 1), F(1)), V(4, 0, 0), box, t));
  EXPECT_FALSE(IntersectMovingSphereAABB(Sphere(V(-4, -0.5, 2.5), F(1)), V(4, 0, 0), box, t));
  EXPECT_EQ(t, F(0));
  EXPECT_EQ(Corner(box, 0), box.min);
  EXPECT_EQ(Corner(box, 1), V(2, 0, 0));
  // Each bit of the number picks the maximum on one axis: 1 for x, 2 for y and 4 for z. So 6 takes
  // y and z from max and x from min.
  EXPECT_EQ(Corner(box, 6), V(0, 2, 2));
}

TEST(MovingShapesTest, Boxes) {
  const AABB a(V(0, 0, 0), V(1, 1, 1));
  const struct {
    const char* what;
    AABB b;
    LVector3 vb;
    bool hit;
    LFloat tfirst, tlast;
  } cases[] = {
      {"overlapping", {V(1, 0, 0), V(2, 1, 1)}, V(9, 9, 9), true, F(0), F(0)},
      {"from above", {V(2, 0, 0), V(3, 1, 1)}, V(-4, 0, 0), true, F(0.25), F(0.75)},
      {"from below", {V(0, -3, 0), V(1, -2, 1)}, V(0, 4, 0), true, F(0.5), F(1)},
      {"too slow", {V(2, 0, 0), V(3, 1, 1)}, V(-0.5, 0, 0), false, {}, {}},
      {"away", {V(2, 0, 0), V(3, 1, 1)}, V(4, 0, 0), false, {}, {}},
      {"beside its way", {V(2, 5, 0), V(3, 6, 1)}, V(-4, 0, 0), false, {}, {}},
      {"at rest apart", {V(2, 0, 0), V(3, 1, 1)}, V(0, 0, 0), false, {}, {}},
      {"one axis leaves before the other arrives", {V(2, 0.5, 0), V(3, 1, 1)}, V(-4, 8, 0), false, {}, {}},
      {"leaves an edge it only touches", {V(2, 1, 0), V(3, 2, 1)}, V(-4, 8, 0), false, {}, {}},
  };
  // From above, the gap of 1 closes at 1 / 4, and the far side at 3 clears the box at 3 / 4. Boxes
  // that touch at the start give 0 for both times. Where one axis leaves first, y parts at 0.5 / 8
  // = 0.0625, before x meets at 0.25.
  for (const auto& [what, b, vb, hit, tfirst, tlast] : cases) {
    LFloat first, last;
    EXPECT_EQ(IntersectMovingAABBAABB(a, b, V(0, 0, 0), vb, first, last), hit) << what;
    if (!hit) continue;
    EXPECT_EQ(first, tfirst) << what;
    EXPECT_EQ(last, tlast) << what;
  }
}

}  // namespace Lockstep::Collision::Utils
