/*
 * Tests whether shapes at rest overlap, and the closest points, distances and normals that some of
 * the functions report. Exact cases sit right at contact and one small step beyond it. Capsules
 * are run through both the straight and the turned box functions, which should agree on contacts.
 * For turned boxes in general, random pairs are compared with a separate calculation in floating
 * point.
 */
#include <gtest/gtest.h>

#include "collision/Overlaps.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision::Utils {

namespace {

// Holds the return value and the out arguments of one call, so that a single comparison covers
// them all.
struct CapsuleResult {
  bool hit;
  LVector3 point;
  LFloat dist;
  LVector3 normal;
  bool operator==(const CapsuleResult&) const = default;
};

// GoogleTest finds this by argument-dependent lookup when a comparison fails, so it has to stay in
// the namespace of the type.
void PrintTo(const CapsuleResult& r, std::ostream* out) {
  *out << (r.hit ? "hit " : "miss ") << testing::PrintToString(r.point) << " dist "
       << testing::PrintToString(r.dist) << " normal " << testing::PrintToString(r.normal);
}

CapsuleResult Ex(const AABB& box, const Capsule& capsule) {
  CapsuleResult r;
  r.hit = TestAABBCapsuleEx(box, capsule, r.point, r.dist, r.normal);
  return r;
}
CapsuleResult Ex(const OBB& box, const Capsule& capsule) {
  CapsuleResult r;
  r.hit = TestOBBCapsuleEx(box, capsule, r.point, r.dist, r.normal);
  return r;
}

}  // namespace

TEST(OverlapsTest, TouchingCountsAndOneRawUnitApartDoesNot) {
  const Sphere unit(V(0, 0, 0), F(1));
  EXPECT_TRUE(TestSphereSphere(unit, Sphere(V(2, 0, 0), F(1))));
  EXPECT_FALSE(TestSphereSphere(unit, Sphere(V(2.0001, 0, 0), F(1))));

  const AABB box(V(0, 0, 0), V(1, 1, 1));
  EXPECT_TRUE(TestAABBAABB(box, AABB(V(1, 1, 1), V(2, 2, 2))));
  // Moves the box away on one axis at a time, because a gap on a single axis is enough to separate
  // two boxes. Both argument orders are tried.
  for (int32_t axis = 0; axis < 3; ++axis) {
    AABB apart(V(0, 0, 0), V(1, 1, 1));
    apart.min[axis] = Raw(10001);
    apart.max[axis] = F(2);
    EXPECT_FALSE(TestAABBAABB(box, apart));
    EXPECT_FALSE(TestAABBAABB(apart, box));
  }

  EXPECT_TRUE(TestSphereAABB(Sphere(V(1.5, 0.5, 0.5), F(0.5)), box));
  EXPECT_FALSE(TestSphereAABB(Sphere(V(1.6, 0.5, 0.5), F(0.5)), box));

  // The margin of the boxes' test rounds away here.
  const LVector3 half = V(0.5, 0.5, 0.5);
  const OBB cube(V(0, 0, 0), LAxis3D::identity, half);
  EXPECT_TRUE(TestOBBOBB(cube, OBB(V(1, 0, 0), LAxis3D::identity, half)));
  EXPECT_FALSE(TestOBBOBB(cube, OBB(V(1.0001, 0, 0), LAxis3D::identity, half)));

  // A capsule is given by its centre, half of its axis and its radius. This one has ends at y = 1
  // and y = -1 and reaches 0.5 beyond them.
  const Capsule upright(V(0, 0, 0), V(0, 1, 0), F(0.5));
  EXPECT_TRUE(TestSphereCapsule(Sphere(V(1.5, 0.5, 0), F(1)), upright));
  EXPECT_FALSE(TestSphereCapsule(Sphere(V(1.51, 0.5, 0), F(1)), upright));
  LFloat sqDist;
  EXPECT_TRUE(TestCapsuleCapsule(upright, Capsule(V(1, 0, 0), V(0, 0, 1), F(0.5)), sqDist));
  // The reported value is the squared distance between the axes, without the radii.
  EXPECT_EQ(sqDist, F(1));
  EXPECT_FALSE(TestCapsuleCapsule(upright, Capsule(V(1.01, 0, 0), V(0, 0, 1), F(0.5))));
}

TEST(OverlapsTest, SpheresReportTheClosestPoint) {
  LVector3 p;
  // The closest point is written even when the sphere misses.
  EXPECT_FALSE(TestSphereAABB(Sphere(V(3, 0, 0), F(1)), AABB(V(-1, -1, -1), V(1, 1, 1)), p));
  EXPECT_EQ(p, V(1, 0, 0));
  EXPECT_TRUE(TestSphereOBB(Sphere(V(0, 3, 0), F(1)), OBB(V(0, 0, 0), LAxis3D::identity, V(1, 2, 1)), p));
  EXPECT_EQ(p, V(0, 2, 0));
  EXPECT_TRUE(TestSphereTriangle(Sphere(V(-1, 1, 0), F(1)), V(0, 0, 0), V(4, 0, 0), V(0, 4, 0), p));
  EXPECT_EQ(p, V(0, 1, 0));
}

TEST(OverlapsTest, Planes) {
  const Plane ground(V(0, 1, 0), F(2));
  EXPECT_TRUE(TestSpherePlane(Sphere(V(5, 1, 5), F(1)), ground));
  EXPECT_FALSE(TestSpherePlane(Sphere(V(5, 3.01, 5), F(1)), ground));
  EXPECT_TRUE(TestAABBPlane(AABB(V(0, 0, 0), V(1, 2, 1)), ground));
  EXPECT_FALSE(TestAABBPlane(AABB(V(0, 2.01, 0), V(9, 3, 9)), ground));
  // A cube on its edge reaches 1.4 up.
  const LAxis3D tilted(V(0.7071, 0.7071, 0), V(-0.7071, 0.7071, 0), V(0, 0, 1));
  // Each tilted axis adds 0.7071 to the reach upwards, 1.4142 in all. From 0.6 the cube gets to
  // 2.0142, above the plane at y = 2, and from 0.55 only to 1.9642.
  EXPECT_TRUE(TestOBBPlane(OBB(V(0, 0.6, 0), tilted, V(1, 1, 1)), ground));
  EXPECT_FALSE(TestOBBPlane(OBB(V(0, 0.55, 0), tilted, V(1, 1, 1)), ground));
  EXPECT_FALSE(TestCapsulePlane(Capsule(V(0, 2, 0), V(0, 1, 0), F(1)), ground));
}

// Against the widest gap between the boxes' corners over all fifteen directions.
TEST(OverlapsTest, TurnedBoxes) {
  Draws draws(11);
  int apart = 0;
  int onlyByCross = 0;
  for (int i = 0; i < 20000; ++i) {
    const OBB a = draws.Box(2.5, 1.5);
    const OBB b = draws.Box(2.5, 1.5);
    // The widest gap over the six face directions, and over the nine cross products of edges. -100
    // is lower than any gap these boxes can have.
    double gaps[2] = {-100, -100};
    const auto measure = [&](const Real3& axis, double& widest) {
      const double length = Length(axis);
      // Nearly parallel edges have a cross product close to zero, whose direction is mostly
      // rounding error.
      if (length < 0.05) return;
      double reach = 0;
      for (const OBB* box : {&a, &b}) {
        for (int32_t k = 0; k < 3; ++k) reach += std::abs(Dot(axis, Real(box->u[k]))) * Real(box->e[k]);
      }
      // The distance of the centres along the axis, less the reach of both boxes. A positive gap
      // on one axis proves that they are apart. The division makes up for axes that are not of
      // unit length.
      widest = std::max(widest, (std::abs(Dot(axis, Real(b.c) - Real(a.c))) - reach) / length);
    };
    for (int32_t j = 0; j < 3; ++j) {
      measure(Real(a.u[j]), gaps[0]);
      measure(Real(b.u[j]), gaps[0]);
      for (int32_t k = 0; k < 3; ++k) measure(Cross(Real(a.u[j]), Real(b.u[k])), gaps[1]);
    }
    const double gap = std::max(gaps[0], gaps[1]);
    // So close to contact, rounding may decide either way.
    if (std::abs(gap) < 0.02) continue;
    ASSERT_EQ(TestOBBOBB(a, b), gap < 0) << "pair " << i << ", gap " << gap;
    apart += gap > 0;
    // Counts pairs that are separated by a cross product alone. Without them a test that left out
    // those nine directions could pass.
    onlyByCross += gap > 0 && gaps[0] < 0;
  }
  EXPECT_GT(apart, 1000);
  EXPECT_GT(onlyByCross, 20);
}

TEST(OverlapsTest, CapsuleAtABox) {
  const Capsule upright(V(0, 0, 0), V(0, 1, 0), F(0.5));
  const struct {
    const char* what;
    AABB box;
    CapsuleResult expected;
  } cases[] = {
      {"far away", {V(9, 9, 9), V(10, 10, 10)}, {false, {}, {}, {}}},
      {"end a inside", {V(-1, 0.8, -1), V(1, 2, 1)}, {true, V(0, 1, 0), F(0), V(0, 0, 0)}},
      {"end a close", {V(-1, 1.4, -1), V(1, 2, 1)}, {true, V(0, 1.4, 0), F(0.4), V(0, 0.4, 0)}},
      {"end b close", {V(0.3, -3, -1), V(2, -1, 1)}, {true, V(0.3, -1, 0), F(0.3), V(0.3, 0, 0)}},
      {"the side", {V(0.3, -0.2, -0.5), V(2, 0.2, 0.5)}, {true, V(0.5, 0.2, 0), F(0.4), V(0.5, 0, 0)}},
      {"beside it", {V(0.6, -0.2, -0.5), V(2, 0.2, 0.5)}, {false, {}, {}, {}}},
  };
  // At an end, the normal is the closest point minus that end and is not scaled to unit length. At
  // the side, the line at x = 0.5 runs from y = 1 to y = -1 and meets the box at y = 0.2. There
  // dist is the fraction of that line, 0.8 / 2 = 0.4, and the normal is the step from the axis out
  // to the line.
  for (const auto& [what, box, expected] : cases) {
    EXPECT_EQ(Ex(box, upright), expected) << what;
    const CapsuleResult turned = Ex(box.ToOBB(), upright);
    EXPECT_EQ(turned.hit, expected.hit) << what;
    // After a miss the turned box may leave a closest point behind, so only hits are compared in
    // full.
    if (expected.hit) {
      EXPECT_EQ(turned, expected) << what;
    }
    EXPECT_EQ(TestOBBCapsule(box.ToOBB(), upright), expected.hit) << what;

    LVector3 point;
    LFloat dist;
    EXPECT_EQ(TestAABBCapsule(box, upright, point, dist), expected.hit) << what;
    EXPECT_EQ(point, expected.point) << what;
    const bool atSide = std::string_view(what) == "the side";
    // This function gives the squared distance at the ends, but the plain fraction at the side.
    EXPECT_EQ(dist, atSide ? expected.dist : LMath::Sqr(expected.dist)) << what;
  }
}

// The line along the side meets this box only below end b: no contact, but the line's data stay.
TEST(OverlapsTest, ABoxBeyondTheCapsule) {
  const AABB box(V(0.45, -2, -0.5), V(2, -1.45, 0.5));
  const Capsule upright(V(0, 0, 0), V(0, 1, 0), F(0.5));
  // The nearest corner is about 0.64 from end b, more than the radius. The line meets the box at
  // 2.45 / 2 = 1.225 of its length, past its end at 1.
  const CapsuleResult expected{false, V(0.5, -1.45, 0), F(1.225), V(0.5, 0, 0)};
  EXPECT_EQ(Ex(box, upright), expected);
  EXPECT_EQ(Ex(box.ToOBB(), upright), expected);
}

// After a miss of the side the turned box's test still tells where it is closest to end b.
TEST(OverlapsTest, AMissedSideLeavesTheClosestPoint) {
  const AABB box(V(0.6, -0.2, -0.5), V(2, 0.2, 0.5));
  const Capsule upright(V(0, 0, 0), V(0, 1, 0), F(0.5));
  // End b is at (0, -1, 0), and the point of the box nearest to it is (0.6, -0.2, 0).
  EXPECT_EQ(Ex(box.ToOBB(), upright), (CapsuleResult{false, V(0.6, -0.2, 0), {}, {}}));
}

TEST(OverlapsTest, ACapsuleAndABoxTurnedTogether) {
  // The side case of above, turned by 90 degrees about z and moved.
  const LAxis3D turned(V(0, 1, 0), V(-1, 0, 0), V(0, 0, 1));
  const OBB box(V(10, 11.15, 0), turned, V(0.85, 0.2, 0.5));
  const Capsule lying(V(10, 10, 0), V(-1, 0, 0), F(0.5));
  const CapsuleResult got = Ex(box, lying);
  EXPECT_TRUE(got.hit);
  // The earlier point (0.5, 0.2, 0) turns into (-0.2, 0.5, 0) and is then moved by (10, 10, 0).
  // The normal is turned but not moved.
  EXPECT_EQ(got.point, V(9.8, 10.5, 0));
  EXPECT_EQ(got.dist, F(0.4));
  EXPECT_EQ(got.normal, V(0, 0.5, 0));
}

TEST(OverlapsTest, PointsInTriangles) {
  const LVector3 a = V(0, 0, 0), b = V(4, 0, 0), c = V(0, 4, 0);
  EXPECT_TRUE(PointInTriangle(V(1, 1, 0), a, b, c));
  EXPECT_TRUE(PointInTriangle(V(2, 0, 0), a, b, c));
  EXPECT_FALSE(PointInTriangle(V(3, 3, 0), a, b, c));
  EXPECT_FALSE(PointInTriangle(V(-1, 1, 0), a, b, c));

  const LVector2 a2(F(0), F(0)), b2(F(4), F(0)), c2(F(0), F(4));
  EXPECT_TRUE(TestPointTriangle2D({F(1), F(1)}, a2, b2, c2));
  // Either winding of the corners works. Unlike the test above, the 2D one does not count a point
  // on an edge.
  EXPECT_TRUE(TestPointTriangle2D({F(1), F(1)}, a2, c2, b2));
  EXPECT_FALSE(TestPointTriangle2D({F(2), F(0)}, a2, b2, c2));
  EXPECT_FALSE(TestPointTriangle2D({F(3), F(3)}, a2, b2, c2));
}

TEST(OverlapsTest, CrossingSegments) {
  // Starting at 7 shows that a miss leaves both out arguments untouched.
  LFloat t = F(7);
  LVector3 p = V(7, 7, 7);
  // Collinear, with a common end, and apart.
  EXPECT_FALSE(Test2DSegmentSegment(V(0, 0, 0), V(2, 2, 0), V(1, 1, 0), V(3, 3, 0), t, p));
  EXPECT_FALSE(Test2DSegmentSegment(V(0, 0, 0), V(2, 2, 0), V(2, 2, 0), V(3, 0, 0), t, p));
  EXPECT_FALSE(Test2DSegmentSegment(V(0, 0, 0), V(2, 2, 0), V(3, 4, 0), V(4, 3, 0), t, p));
  EXPECT_EQ(t, F(7));
  EXPECT_EQ(p, V(7, 7, 7));
  EXPECT_TRUE(Test2DSegmentSegment(V(0, 0, 0), V(2, 2, 0), V(0, 2, 0), V(2, 0, 0), t, p));
  EXPECT_EQ(t, F(0.5));
  EXPECT_EQ(p, V(1, 1, 0));
}

}  // namespace Lockstep::Collision::Utils
