/*
 * Pins down the plane geometry under the colliders: rectangles, shapes, poses, ray and segment
 * tests, polygons and the overlap of shape pairs. Numbers are fixed-point, so many results are
 * compared exactly, edges and rounding included, and a tolerance of 0.01 appears at some results
 * that involve a turn. A box's heading turns counter-clockwise while a pose's turns clockwise,
 * which matters when one is derived from the other. Sizes of boxes are half extents throughout.
 */
#include <gtest/gtest.h>

#include "collision/2d/CollisionHelper.h"
#include "collision/unused/LRectExt.h"
#include "tests/collision/2d/Values2D.h"

namespace Lockstep::Collision2D {
namespace {

TEST(LRectTest, EdgesAreHalfOpenAndHalvesRoundTowardZero) {
  const LRect rect(F(0), F(0), F(2), F(2));
  EXPECT_TRUE(rect.Contains(P(0, 0)));
  EXPECT_FALSE(rect.Contains(P(2, 1)));
  EXPECT_FALSE(rect.Contains(P(1, 2)));
  EXPECT_FALSE(rect.Overlaps({F(2), F(0), F(2), F(2)}));
  EXPECT_TRUE(rect.Overlaps({F(1.9999), F(0), F(2), F(2)}));
  // The corners are taken as given, so a maximum below the minimum makes a negative size. Such a
  // rectangle overlaps others only if the caller allows it with the extra argument.
  const LRect inverse = LRect::MinMaxRect(F(2), F(2), F(0), F(0));
  const LRect small(F(1), F(1), F(0.5), F(0.5));
  EXPECT_FALSE(inverse.Overlaps(small));
  EXPECT_TRUE(inverse.Overlaps(small, true));
  LRect odd(Raw(0), Raw(0), Raw(3), Raw(3));
  // Half of 3 raw units is cut to 1. The setter subtracts the same 1, so 10 becomes a corner of 9,
  // and the centre reads as 10 again.
  EXPECT_EQ(odd.center(), LVector2::FromRaw(1, 1));
  odd.center(LVector2::FromRaw(10, 10));
  EXPECT_EQ(odd, LRect(Raw(9), Raw(9), Raw(3), Raw(3)));
  EXPECT_EQ(LRect(F(1), F(2), F(3), F(4)).ToString(), "(x:1, y:2, width:3, height:4)");
}

TEST(LRectExtTest, ThePlaneLiesOnTheGround) {
  // The plane's y is the scene's z. The height is passed separately, and the way back drops it.
  EXPECT_EQ(LRectExt::ToVector3({1.5f, 2.5f}, 3), engine::Vector3(1.5f, 3, 2.5f));
  EXPECT_EQ(LRectExt::ToVector2XZ({1.5f, 3, 2.5f}), engine::Vector2(1.5f, 2.5f));
}

TEST(ShapesTest, BoxesKnowTheirCornersAndHeading) {
  const CAABB box(P(3, 4));
  EXPECT_EQ(box.radius, F(5));
  EXPECT_EQ(box.vertexes, (std::array{P(-3, -4), P(3, -4), P(3, 4), P(-3, 4)}));
  // Normal i belongs to the side from corner i to the next one: the first side runs along the
  // bottom, so its normal points down.
  EXPECT_EQ(box.normals, (std::array{P(0, -1), P(1, 0), P(0, 1), P(-1, 0)}));
  COBB turned(P(1, 1), F(90));
  EXPECT_LT((turned.up - P(-1, 0)).magnitude(), F(0.01));
  // Whole turns are taken off and the sign is kept: 350 + 50 = 400 becomes 40, 800 becomes 80 and
  // -10 stays. Exactly 360 stays as well and isn't turned into 0.
  const struct {
    double deg, turn, result;
  } kTurns[] = {{350, 50, 40}, {10, -20, -10}, {700, 100, 80}, {300, 60, 360}};
  for (const auto& turn : kTurns) {
    turned.SetDeg(F(turn.deg));
    turned.Rotate(F(turn.turn));
    EXPECT_EQ(turned.deg, F(turn.result));
  }
  turned.SetUp(P(-1, 0));
  EXPECT_LT(LMath::Abs(turned.deg - F(90)), F(0.01));
}

TEST(CTransform2DTest, HeadingsTurnClockwiseFromAhead) {
  CTransform2D pose;
  pose.deg = F(90);
  EXPECT_EQ(pose.forward(), P(1, 0));
  pose.pos = P(10, 20);
  // Two ahead and one to the right.
  EXPECT_LT((pose.TransformPoint(P(1, 2)) - P(12, 19)).magnitude(), F(0.01));
  // Raw values are ten-thousandths of a degree. They include the rounding of the integer
  // arctangent, such as -0.0002 for straight ahead, so even a more exact formula would fail here.
  // Left is about -90 and not 270.
  const struct {
    LVector2 direction;
    int64_t raw;
  } kHeadings[] = {{P(1, 0), 900000}, {P(0, 1), -2}, {P(0, -1), 1800002}, {P(-1, 0), -900004}};
  for (const auto& heading : kHeadings) {
    pose.forward(heading.direction);
    EXPECT_EQ(pose.deg, Raw(heading.raw));
  }
  pose.Pos3(Collision::V(1, 2, 3));
  EXPECT_EQ(pose.pos, P(1, 3));
  EXPECT_EQ(pose.Pos3(), Collision::V(1, 2, 3));
}

TEST(CTransform2DTest, TurnsTheShorterWayUntilItArrives) {
  bool arrived = true;
  // The arguments are target, current and step. The way up across zero is shorter, so 358 goes to
  // 363 without being wrapped. That step doesn't count as arriving, and the next call lands on
  // exactly 2.
  EXPECT_EQ(CTransform2D::TurnToward(F(2), F(358), F(5), arrived), F(363));
  EXPECT_FALSE(arrived);
  EXPECT_EQ(CTransform2D::TurnToward(F(2), F(363), F(5), arrived), F(2));
  EXPECT_TRUE(arrived);
  // From 10 down to 350 is 20 degrees, the other way 340, so the turn goes down by 5.
  EXPECT_EQ(CTransform2D::TurnToward(F(350), F(10), F(5), arrived), F(5));
}

TEST(LinesTest, RaysMeetBoxesCirclesAndSegments) {
  LFloat t;
  EXPECT_TRUE(Utils::TestRayAABB(P(-5, 0.5), P(1, 0), P(0, 0), P(1, 1), t));
  EXPECT_EQ(t, F(5));
  EXPECT_FALSE(Utils::TestRayAABB(P(-5, 0.5), P(0, 1), P(0, 0), P(1, 1), t));
  EXPECT_FALSE(Utils::TestRayAABB(P(-5, 0.5), P(-1, 0), P(0, 0), P(1, 1), t));
  EXPECT_TRUE(Utils::TestRayAABB(P(0.5, 0.5), P(1, 0), P(0, 0), P(1, 1), t));
  // A ray that starts inside a box hits it at once. For a circle, further down, it reports the way
  // out instead, at 1.
  EXPECT_EQ(t, F(0));
  // A long box that faces up and to the right.
  EXPECT_TRUE(Utils::TestRayOBB(P(3, 0), P(0, 1), P(0, 0), P(0.5, 9), F(45), t));
  // At -45 the box passes below the start of the ray, near (3, -3), and the ray goes up.
  EXPECT_FALSE(Utils::TestRayOBB(P(3, 0), P(0, 1), P(0, 0), P(0.5, 9), F(-45), t));

  EXPECT_TRUE(Utils::TestRayCircle(P(0, 0), F(1), P(-5, 0), P(1, 0), t));
  EXPECT_EQ(t, F(4));
  EXPECT_TRUE(Utils::TestRayCircle(P(0, 0), F(1), P(0, 0), P(1, 0), t));
  EXPECT_EQ(t, F(1));
  EXPECT_FALSE(Utils::TestRayCircle(P(0, 0), F(1), P(-5, 2), P(1, 0), t));

  // The result is in lengths of the direction: 6 / 2 = 3. A miss gives -1, so a hit is recognised
  // by its sign.
  EXPECT_EQ(Utils::TestRaySegment(P(0, 0), P(2, 0), P(6, -1), P(6, 1)), F(3));
  EXPECT_EQ(Utils::TestRaySegment(P(0, 0), P(-2, 0), P(6, -1), P(6, 1)), F(-1));
  // For two segments the result is a fraction of the first one, 6 / 8. Meeting an end point, here
  // (6, 0), counts.
  EXPECT_EQ(Utils::TestSegmentSegment(P(0, 0), P(8, 0), P(6, 0), P(6, 1)), F(0.75));
  EXPECT_EQ(Utils::TestSegmentSegment(P(0, 0), P(5, 0), P(6, -1), P(6, 1)), F(-1));

  LVector2 point;
  // Segments are given here as a start and an offset, not as two ends: the second one runs from
  // (5, -1) to (5, 1).
  EXPECT_TRUE(Utils::IntersectSegment(P(0, 0), P(10, 0), P(5, -1), P(0, 2), point));
  EXPECT_EQ(point, P(5, 0));
  EXPECT_FALSE(Utils::IntersectSegment(P(0, 0), P(10, 0), P(11, -1), P(0, 2), point));
}

TEST(LinesTest, PolygonsMeetPointsRaysAndCircles) {
  const LVector2 square[] = {P(0, 0), P(1, 0), P(1, 1), P(0, 1)};
  EXPECT_TRUE(Utils::IsPointInPolygon(P(0.5, 0.5), square));
  EXPECT_FALSE(Utils::IsPointInPolygon(P(1.5, 0.5), square));
  EXPECT_FALSE(Utils::IsPointInPolygon(P(0.5, 0.5), {}));
  LVector2 point;
  EXPECT_TRUE(Utils::TestRayPolygon(P(3, 0.5), P(-1, 0), square, point));
  // The ray crosses the sides at x = 1 and x = 0, and the nearer crossing is the one returned.
  EXPECT_EQ(point, P(1, 0.5));
  EXPECT_FALSE(Utils::TestRayPolygon(P(3, 0.5), P(1, 0), square));
  // Flat, so that the nearest corner belongs to the far side.
  const LVector2 wide[] = {P(0, 0), P(100, 0), P(50, 1)};
  // Touching counts: 0.5 reaches the square from (1.5, 0.5) exactly. Below the wide triangle the
  // nearest corner is 3 away but the bottom side just 2, so a radius of 2 has to touch. An empty
  // polygon touches nothing.
  const struct {
    LVector2 centre;
    double radius;
    std::span<const LVector2> polygon;
    bool touches;
  } kCircles[] = {
      {P(0.5, 0.5), 0.1, square, true}, {P(1.5, 0.5), 0.5, square, true}, {P(1.5, 0.5), 0.4, square, false},
      {P(2, 2), 1, square, false},  // off a corner
      {P(50, -2), 1, wide, false},      {P(50, -2), 2, wide, true},       {P(0, 0), 1, {}, false},
  };
  for (const auto& circle : kCircles) {
    EXPECT_EQ(Utils::TestCirclePolygon(circle.centre, F(circle.radius), circle.polygon), circle.touches)
        << testing::PrintToString(circle.centre) << " " << circle.radius;
  }
}

TEST(CollisionHelperTest, TouchingIsOverlappingExceptForCircleAndBox) {
  const CCircle circle(F(1));
  const CAABB box(P(1, 1));
  const COBB flat(P(2, 0.5), F(0));
  const COBB upright(P(2, 0.5), F(90));
  const COBB tall(P(1, 3), P(0, 1));
  const CAABB small(P(0.5, 0.5));
  const CPolygon polygon;
  // Pairs are placed exactly at touching distance and 0.0001 to one side of it. Pairs of circles
  // or of boxes overlap when they touch; a circle and a box don't. An empty polygon, or a segment
  // with a ray, gives false.
  const struct {
    const CBaseShape& a;
    const CBaseShape& b;
    LVector2 way;
    bool overlap;
  } kCases[] = {
      {circle, circle, P(2, 0), true},   {circle, circle, P(2.0001, 0), false},
      {circle, box, P(2, 0), false},     {circle, box, P(1.9999, 0), true},
      {circle, tall, P(2, 0), false},    {circle, tall, P(1.9999, 0), true},
      {box, box, P(2, 0), true},         {box, box, P(2.0001, 0), false},
      {upright, small, P(0, 2), true},   {flat, small, P(0, 2), false},
      {tall, tall, P(0, 6), true},       {tall, tall, P(0, 6.0001), false},
      {circle, polygon, P(0, 0), false}, {CSegment(), CRay(), P(0, 0), false},
  };
  for (const auto& test : kCases) {
    const Transform2D at{test.way, {}, {}};
    EXPECT_EQ(CollisionHelper::CheckCollision(test.a, {}, test.b, at), test.overlap)
        << test.a.ToString() << ", " << test.b.ToString() << " at " << testing::PrintToString(test.way);
    // The shapes swap roles but not places, so this guards the dispatch for both orders of the two
    // types.
    EXPECT_EQ(CollisionHelper::CheckCollision(test.b, at, test.a, {}), test.overlap);
  }
}

// Turned boxes against points sampled in both.
TEST(CollisionHelperTest, TurnedBoxesOverlapWhereTheyShareAPoint) {
  Draws draws(3);
  int32_t shared = 0;
  for (int32_t i = 0; i < 500; ++i) {
    const COBB a(P(2, 0.5), draws.Between(0, 360));
    const COBB b(P(1, 1.5), draws.Between(0, 360));
    const Collision::LVector3 drawn = draws.Point(3);
    const Transform2D at{{drawn.x, drawn.z}, {}, {}};
    const auto corner = [](const COBB& box, double x, double y) {
      // Right is up turned clockwise by a quarter: (0, 1) gives (1, 0).
      const LVector2 right{box.up.y, -box.up.x};
      return right * (box.size.x * F(x)) + box.up * (box.size.y * F(y));
    };
    bool found = false;
    // Samples eleven steps each way and stays off the rim of the first box, at 0.95 of its half
    // extents.
    for (double x = -0.95; x < 1; x += 0.19) {
      for (double y = -0.95; y < 1; y += 0.19) {
        const LVector2 d = corner(a, x, y) - at.pos;
        const LVector2 right{b.up.y, -b.up.x};
        // The limits lie 0.05 inside the second box's 1 and 1.5, so that rounding can't turn a
        // near miss into a shared point.
        found |=
            LMath::Abs(LVector2::Dot(d, right)) < F(0.95) && LMath::Abs(LVector2::Dot(d, b.up)) < F(1.45);
      }
    }
    shared += found;
    // Checked in one direction only: a grid without a shared point doesn't prove that the boxes
    // are apart.
    if (found) {
      EXPECT_TRUE(CollisionHelper::CheckCollision(a, {}, b, at)) << i;
    }
  }
  // Makes sure that the check above ran often enough to mean something.
  EXPECT_GT(shared, 100);
}

TEST(CollisionHelperTest, AnyPartCountsAndQueriesHaveTheirOwnReach) {
  ColliderPrefab pair{{{std::make_shared<CCircle>(F(1)), CTransform2D(P(-9, 0))},
                       {std::make_shared<CCircle>(F(1)), CTransform2D(P(0, 0))}}};
  // A half extent of 5 around x = 4 reaches back to -1 and meets the circle at the origin. With 2
  // the box begins at 2, beyond the circle's edge at 1.
  EXPECT_TRUE(CollisionHelper::CheckCollision(pair, {}, P(4, 0), P(5, 5), P(0, 1)));
  EXPECT_FALSE(CollisionHelper::CheckCollision(pair, {}, P(4, 0), P(2, 5), P(0, 1)));
  EXPECT_TRUE(CollisionHelper::CheckCollision(pair, {}, P(3, 0), F(2)));
  // Moved by 9, the left circle of one pair lands on the right circle of the other. Moved by 4,
  // the nearest centres are still 4 apart, more than the two radii.
  EXPECT_TRUE(CollisionHelper::CheckCollision(pair, {}, pair, CTransform2D(P(9, 0))));
  EXPECT_FALSE(CollisionHelper::CheckCollision(pair, {}, pair, CTransform2D(P(4, 0))));
  pair.parts.clear();
  EXPECT_FALSE(CollisionHelper::CheckCollision(pair, {}, P(0, 0), F(9)));
}

}  // namespace
}  // namespace Lockstep::Collision2D
