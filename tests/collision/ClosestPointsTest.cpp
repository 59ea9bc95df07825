/*
 * Tests the closest-point and distance functions, mostly with inputs whose answers are exact in
 * fixed point, so that plain equality is enough. Tables of cases visit the regions that such
 * functions tell apart, such as corner, edge and inside, and also inputs without length or area.
 * For turned boxes the expected distance comes from DistanceToBox in floating point and is
 * compared with a tolerance.
 */
#include <gtest/gtest.h>

#include "collision/ClosestPoints.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision::Utils {

TEST(ClosestPointsTest, PointAndPlane) {
  // The normal counts with its length.
  const Plane plane(V(0, 2, 0), F(4));
  // (2 * 5 - 4) / 4 is 1.5, where the divisor is the squared length of the normal. Going back 1.5
  // normals from y = 5 leads to y = 2.
  EXPECT_EQ(DistPointPlane(V(7, 5, 7), plane), F(1.5));
  EXPECT_EQ(ClosestPtPointPlane(V(7, 5, 7), plane), V(7, 2, 7));
}

TEST(ClosestPointsTest, PointAndSegment) {
  const LVector3 a = V(0, 0, 0);
  const LVector3 b = V(4, 0, 0);
  const struct {
    LVector3 point;
    LFloat t, sqDist;
  } cases[] = {{V(-3, 4, 0), F(0), F(25)},
               {V(1, 2, 0), F(0.25), F(4)},
               {V(7, 0, 4), F(1), F(25)},
               {V(0, 3, 0), F(0), F(9)}};
  for (const auto& [point, expected, sqDist] : cases) {
    LFloat t;
    LVector3 closest;
    ClosestPtPointSegment(point, a, b, t, closest);
    EXPECT_EQ(t, expected);
    EXPECT_EQ(closest, b * expected);
    EXPECT_EQ(SqDistPointSegment(a, b, point), sqDist);
  }
  LFloat t;
  LVector3 closest;
  // A segment without length gives no direction to project on, so t has to be 0 instead of a
  // quotient by zero.
  ClosestPtPointSegment(V(1, 2, 3), b, b, t, closest);
  EXPECT_EQ(t, F(0));
  EXPECT_EQ(closest, b);
}

TEST(ClosestPointsTest, SegmentAndSegment) {
  const struct {
    LVector3 p1, q1, p2, q2;
    LFloat s, t, sqDist;
  } cases[] = {
      {V(0, 0, 0), V(4, 0, 0), V(1, 2, -1), V(1, 2, 1), F(0.25), F(0.5), F(4)},
      // Parallel: from the start of the first, unless the second does not reach that far.
      {V(0, 0, 0), V(4, 0, 0), V(-2, 1, 0), V(2, 1, 0), F(0), F(0.5), F(1)},
      {V(0, 0, 0), V(4, 0, 0), V(2, 1, 0), V(6, 1, 0), F(0.5), F(0), F(1)},
      // Points.
      {V(0, 0, 0), V(0, 0, 0), V(-1, 1, 0), V(3, 1, 0), F(0), F(0.25), F(1)},
      {V(0, 0, 0), V(4, 0, 0), V(9, 3, 4), V(9, 3, 4), F(1), F(0), F(50)},
      {V(0, 0, 0), V(0.01, 0, 0), V(1, 0, 0), V(1.01, 0, 0), F(0), F(0), F(1)},
  };
  // The segments of the last case are just 0.01 long and count as points at their starts. The
  // squared distance is therefore 1, not the 0.9801 between x = 0.01 and x = 1.
  for (const auto& [p1, q1, p2, q2, s, t, sqDist] : cases) {
    LFloat gotS, gotT;
    LVector3 c1, c2;
    EXPECT_EQ(ClosestPtSegmentSegment(p1, q1, p2, q2, gotS, gotT, c1, c2), sqDist);
    EXPECT_EQ(gotS, s);
    EXPECT_EQ(gotT, t);
    EXPECT_EQ(c1, p1 + (q1 - p1) * s);
    EXPECT_EQ(c2, p2 + (q2 - p2) * t);
  }
}

TEST(ClosestPointsTest, PointAndBoxes) {
  const AABB aabb(V(0, 0, 0), V(1, 1, 1));
  LVector3 q;
  EXPECT_EQ(SqDistPointAABB(V(2, -1, 0.5), aabb, q), F(2));
  EXPECT_EQ(q, V(1, 0, 0.5));
  ClosestPtPointAABB(V(2, -1, 0.5), aabb, q);
  EXPECT_EQ(q, V(1, 0, 0.5));

  Draws draws(5);
  for (int i = 0; i < 500; ++i) {
    const OBB box = draws.Box(5, 3);
    const LVector3 p = draws.Point(12);
    const double expected = DistanceToBox(Real(p), box);
    ASSERT_NEAR(std::sqrt(Real(SqDistPointOBB(p, box))), expected, 0.05);
    ClosestPtPointOBB(p, box, q);
    ASSERT_NEAR(Length(Real(q) - Real(p)), expected, 0.05);
    // The right distance alone could also belong to a point off the box, so the point has to lie
    // in it too, up to rounding.
    ASSERT_LT(DistanceToBox(Real(q), box), 0.03);
    LVector3 same;
    SqDistPointOBBEx(p, box, same);
    ASSERT_EQ(same, q);
  }
}

TEST(ClosestPointsTest, PointAndRect) {
  Rect rect;
  rect.c = V(1, 1, 1);
  rect.u = {LVector3::forward, LVector3::up};
  rect.e = {F(2), F(1)};
  LVector3 q;
  // Seen from the centre, the point is 8 along forward, which is cut to 2, and -0.5 along up,
  // which is kept. The part along x is dropped.
  ClosestPtPointRect(V(9, 0.5, 9), rect, q);
  EXPECT_EQ(q, V(1, 0.5, 3));
}

TEST(ClosestPointsTest, PointAndTriangle) {
  const LVector3 a = V(0, 0, 0), b = V(4, 0, 0), c = V(0, 4, 0);
  const struct {
    LVector3 point, closest;
  } cases[] = {
      {V(-1, -1, 2), a},
      {V(6, -1, 0), b},
      {V(-1, 6, 0), c},
      {V(1, -3, 1), V(1, 0, 0)},
      {V(-3, 2, 1), V(0, 2, 0)},
      {V(3, 3, 1), V(2, 2, 0)},
      // The weights are 0.25 of a reciprocal rounded to raw units: 1 / 256 is 39, not 39.0625.
      {V(1, 1, 5), RawV(9984, 9984, 0)},
  };
  // The table goes through three corners, three edges and the inside. In the last case a weight is
  // 64 * 39 = 2496 raw units, and 4 times that gives 9984.
  for (const auto& [point, closest] : cases) EXPECT_EQ(ClosestPtPointTriangle(point, a, b, c), closest);
}

TEST(ClosestPointsTest, PointAndTetrahedron) {
  const LVector3 a = V(0, 0, 0), b = V(1, 0, 0), c = V(0, 0, 1), d = V(0, 1, 0);
  EXPECT_EQ(ClosestPtPointTetrahedron(V(0.1, 0.1, 0.1), a, b, c, d), V(0.1, 0.1, 0.1));
  EXPECT_EQ(ClosestPtPointTetrahedron(V(-2, 0.5, 0), a, b, c, d), V(0, 0.5, 0));
  // The point lies in the plane of a, b and c, which counts as outside.
  EXPECT_TRUE(PointOutsideOfPlane(V(5, 0, 5), a, b, c));
}

TEST(ClosestPointsTest, AreasAndWeights) {
  const LVector3 a = V(0, 0, 0), b = V(4, 0, 9), c = V(0, 2, 9);
  // The z values are ignored. The result is twice the area in the xy plane, 4 * 2 = 8, and turns
  // negative when the corners run clockwise.
  EXPECT_EQ(Signed2DTriArea(a, b, c), F(8));
  EXPECT_EQ(Signed2DTriArea(a, c, b), F(-8));
  EXPECT_EQ(TriArea2D(a.x, a.y, b.x, b.y, c.x, c.y), F(8));
  EXPECT_EQ(ScalarTriple(V(1, 0, 0), V(0, 1, 0), V(0, 0, 1)), F(1));

  LFloat u, v, w;
  Barycentric(V(0, 0, 0), V(4, 0, 0), V(0, 2, 0), V(1, 1, 0), u, v, w);
  EXPECT_EQ(u, F(0.25));
  EXPECT_EQ(v, F(0.25));
  EXPECT_EQ(w, F(0.5));
  // These corners lie on one line, so there are no weights to solve for, and a gets the whole
  // weight.
  Barycentric(V(0, 0, 0), V(1, 0, 0), V(2, 0, 0), V(7, 7, 7), u, v, w);
  EXPECT_EQ(u, F(1));
  EXPECT_EQ(v, F(0));
  EXPECT_EQ(w, F(0));
}

TEST(ClosestPointsTest, ConvexQuads) {
  EXPECT_TRUE(IsConvexQuad(V(0, 0, 0), V(2, 0, 0), V(2, 2, 0), V(0, 2, 0)));
  // A dent at c, and one at b.
  EXPECT_FALSE(IsConvexQuad(V(0, 0, 0), V(2, 0, 0), V(0.5, 0.5, 0), V(0, 2, 0)));
  EXPECT_FALSE(IsConvexQuad(V(0, 2, 0), V(0.5, 0.5, 0), V(2, 0, 0), V(0, 0, 0)));
}

TEST(ClosestPointsTest, FarthestFromAnEdge) {
  const LVector2 a(F(0), F(0)), b(F(1), F(0));
  const LVector2 points[] = {{F(0), F(9)}, {F(1), F(2)}, {F(3), F(2)}, {F(3), F(2)}, {F(9), F(1)}};
  // Index 0 is passed over, although it is 9 away. The next three tie at 2; the tie goes to the
  // point farther along the edge, then to the lower index.
  EXPECT_EQ(PointFarthestFromEdge(a, b, points), 2);
  EXPECT_EQ(PointFarthestFromEdge(a, b, std::span(points, 1)), -1);
}

TEST(ClosestPointsTest, Unions) {
  const AABB box(V(0, 0, 0), V(1, 1, 1));
  const AABB wider = Union(box, V(-1, 0.5, 2));
  EXPECT_EQ(wider.min, V(-1, 0, 0));
  EXPECT_EQ(wider.max, V(1, 1, 2));
  const AABB both = Union(box, AABB(V(2, -1, 0), V(3, 0, 0.5)));
  EXPECT_EQ(both.min, V(0, -1, 0));
  EXPECT_EQ(both.max, V(3, 1, 1));
}

}  // namespace Lockstep::Collision::Utils
