/*
 * Checks the geometry under the path search on small shapes whose answers can be worked out by
 * hand. Borders, shapes without area or length and equal heap values get most of the attention,
 * since there a changed comparison would alter which triangle or node is chosen.
 */
#include "navigation/Geometry.h"

#include <gtest/gtest.h>

#include "navigation/NodeBinaryHeap.h"
#include "tests/navigation/Values.h"

namespace navigation {

TEST(NavigationGeometry, APlaneTellsItsSidesWithoutTolerance) {
  Plane plane;
  plane.set(V(0, 0, 0), V(0, 1, 0), V(0, 0, 5));
  EXPECT_EQ(plane.testPoint(V(0, 7, -3)), PlaneSide::OnPlane);
  // One raw unit beside the plane x = 0 already counts as a side. Only the difference between the
  // sides is checked, not which one is which.
  const PlaneSide right = plane.testPoint(V(0.0001, 0, 0));
  EXPECT_NE(right, PlaneSide::OnPlane);
  EXPECT_NE(plane.testPoint(V(-0.0001, 0, 0)), right);
  // The first and third points are equal, so they span no plane, and even a distant point counts
  // as on it.
  plane.set(V(1, 0, 1), V(1, 1, 1), V(1, 0, 1));
  EXPECT_EQ(plane.testPoint(V(9, 9, 9)), PlaneSide::OnPlane);
}

TEST(NavigationGeometry, AVerticalRayHitsTheTriangleBelowIt) {
  const LVector3 a = V(0, 0, 0), b = V(0, 2, 4), c = V(4, 1, 0);
  // Seen from above, the triangle covers x >= 0, z >= 0 and x + z <= 4. Its corners and edges
  // belong to it: (2, 2) hits, (2.1, 2.1) doesn't.
  const struct {
    double x, z;
    bool hits;
  } cases[] = {{1, 1, true},     {0, 0, true},     {2, 2, true},
               {-0.1, 1, false}, {1, -0.1, false}, {2.1, 2.1, false}};
  for (const auto& [x, z, hits] : cases) {
    const Ray ray{V(x, 1000, z), LVector3::down};
    EXPECT_EQ(GeometryUtil::IntersectRayTriangle(ray, a, b, c), hits) << x << " " << z;
    // The winding of the triangle must not matter.
    EXPECT_EQ(GeometryUtil::IntersectRayTriangle(ray, a, c, b), hits) << x << " " << z;
  }
  // In the triangle's own plane the origin must lie inside.
  const LVector3 up = V(0, 4, 0), out = V(4, 0, 0);
  EXPECT_TRUE(GeometryUtil::IntersectRayTriangle({V(1, 1, 0), LVector3::down}, a, up, out));
  // The ray would pass through (3, 1, 0) further down, but its origin lies outside since 3 + 3 >
  // 4.
  EXPECT_FALSE(GeometryUtil::IntersectRayTriangle({V(3, 3, 0), LVector3::down}, a, up, out));
}

TEST(NavigationGeometry, TheNearestPointOfATriangle) {
  const LVector2 a(F(0), F(0)), b(F(0), F(4)), c(F(4), F(0));
  const struct {
    double x, y, nearestX, nearestY;
  } cases[] = {{1, 1, 1, 1},  {-1, -1, 0, 0}, {-1, 6, 0, 4}, {6, -1, 4, 0},
               {-2, 1, 0, 1}, {1, -2, 1, 0},  {3, 3, 2, 2}};
  for (const auto& [x, y, nearestX, nearestY] : cases) {
    EXPECT_EQ(Utils::ClosestPointOnTriangle(a, b, c, {F(x), F(y)}), LVector2(F(nearestX), F(nearestY)))
        << x << " " << y;
  }
}

TEST(NavigationGeometry, SegmentsAndLines) {
  LVector3 nearest;
  const auto distance = [&](const LVector3& end, const LVector3& point) {
    return GeometryUtil::nearestSegmentPointSquareDistance(nearest, V(0, 0, 0), end, point);
  };
  EXPECT_EQ(distance(V(4, 0, 0), V(1, 0, 3)), F(9));
  EXPECT_EQ(nearest, V(1, 0, 0));
  // A segment without length counts as its point. Heights are ignored: 3² + 4² = 25.
  EXPECT_EQ(distance(V(0, 0, 0), V(3, 9, 4)), F(25));

  // The factor isn't limited to the segment: 6 / 4 = 1.5.
  EXPECT_EQ(Utils::ClosestPointOnLineFactor(V(0, 0, 0), V(4, 0, 0), V(6, 5, 0)), F(1.5));
  EXPECT_EQ(Utils::ClosestPointOnLineFactor(V(1, 0, 0), V(1, 0, 0), V(6, 5, 0)), F(0));
  // The line crosses the circle at x = 0 and x = 2. The later crossing counts, 2 / 4 = 0.5.
  EXPECT_EQ(Utils::LineCircleIntersectionFactor(V(1, 0, 0), V(0, 0, 0), V(4, 0, 0), F(1)), F(0.5));
  // It misses the circle: where it comes nearest to the centre.
  EXPECT_EQ(Utils::LineCircleIntersectionFactor(V(1, 0, 3), V(0, 0, 0), V(4, 0, 0), F(1)), F(0.25));
  EXPECT_EQ(Utils::LineCircleIntersectionFactor(V(1, 0, 0), V(2, 0, 0), V(2, 0, 0), F(1)), F(1));
}

TEST(NavigationGeometry, TheHeapKeepsItsOrderOfEqualValues) {
  NodeBinaryHeap heap(8);
  for (int32_t node = 0; node < 5; ++node) heap.Add(node, F(1));
  heap.Add(5, F(0));
  // The lowest rises past all. Equal ones neither rise nor sink past each other.
  std::vector<int32_t> order;
  while (heap.size() > 0) order.push_back(heap.Pop());
  // Each pop of a binary heap moves the last entry to the root. After 5 leaves, the heap holds 2,
  // 1, 0, 3, 4, and with no swaps among equals the last entry always comes next.
  EXPECT_EQ(order, (std::vector<int32_t>{5, 2, 4, 3, 0, 1}));

  for (int32_t node = 0; node < 8; ++node) heap.Add(node, F(node));
  heap.Remove(3);
  heap.Remove(0);
  EXPECT_EQ(heap.Pop(), 1);
  EXPECT_EQ(heap.Pop(), 2);
  EXPECT_EQ(heap.Pop(), 4);
}

}  // namespace navigation
