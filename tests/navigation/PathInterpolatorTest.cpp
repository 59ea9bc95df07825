/*
 * Checks a walker that moves along a polyline, using positions compared exactly. In the tests with
 * a path, SetPath comes first, then a move by segment and fraction, to the edge of a circle or to
 * the nearest point, and the position is read back. Without a path the moves must leave the walker
 * invalid instead of failing.
 */
#include "navigation/PathInterpolator.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <vector>

#include "tests/navigation/Values.h"

namespace navigation {

TEST(PathInterpolator, StaysStillWithoutAPath) {
  PathInterpolator walk;
  walk.MoveToLocallyClosestPoint(V(1, 2, 3));
  walk.MoveToCircleIntersection2D(V(1, 2, 3), F(1));
  walk.MoveToSegment(7, F(1));
  EXPECT_FALSE(walk.valid());
  EXPECT_EQ(walk.remainingDistance(), LFloat::FLT_MAX);

  // A single point makes no segment, so it is refused and the walker remains without a path.
  const std::vector<LVector3> point(1);
  EXPECT_THROW(walk.SetPath(point), std::invalid_argument);
  EXPECT_FALSE(walk.valid());
}

TEST(PathInterpolator, MovesByDistance) {
  const std::vector<LVector3> corner = {V(0, 0, 0), V(4, 0, 0), V(4, 0, 4)};
  PathInterpolator walk;
  walk.SetPath(corner);
  EXPECT_EQ(walk.remainingDistance(), F(8));
  // The second argument is a fraction of the segment: half of (4,0,0) to (4,0,4) is (4,0,2). A
  // fraction of -3 is held at 0, the segment's start.
  walk.MoveToSegment(1, F(0.5));
  EXPECT_EQ(walk.position(), V(4, 0, 2));
  walk.MoveToSegment(0, F(-3));
  EXPECT_EQ(walk.position(), V(0, 0, 0));
  // Three corners make two segments, so 1 is the last valid index.
  EXPECT_THROW(walk.MoveToSegment(2, F(0)), std::out_of_range);
  EXPECT_THROW(walk.MoveToSegment(-1, F(0)), std::out_of_range);
}

TEST(PathInterpolator, LooksAheadToWhereThePathLeavesTheCircle) {
  const std::vector<LVector3> corner = {V(0, 0, 0), V(4, 0, 0), V(4, 0, 4)};
  const struct {
    LVector3 center;
    double radius;
    LVector3 position;
  } cases[] = {{V(0, 0, 0), 1, V(1, 0, 0)},
               {V(4, 0, 0), 1, V(4, 0, 1)},
               {V(4, 0, -1), 2, V(4, 0, 1)},
               {V(2, 0, 1), 9, V(4, 0, 4)},
               {V(1, 0, 5), 1, V(1, 0, 0)}};  // too far away: beside the centre
  // For centre (4,0,-1) and radius 2, the first corner of the second segment is 1 away and still
  // inside, so the walker goes on to z = -1 + 2 = 1. Radius 9 holds the whole path and gives its
  // end.
  for (const auto& [center, radius, position] : cases) {
    PathInterpolator walk;
    walk.SetPath(corner);
    walk.MoveToCircleIntersection2D(center, F(radius));
    EXPECT_EQ(walk.position(), position);
  }
}

TEST(PathInterpolator, FindsTheNearestPointNearby) {
  const std::vector<LVector3> line = {V(0, 0, 0), V(2, 0, 0), V(4, 0, 0), V(6, 0, 0), V(6, 0, 2)};
  PathInterpolator walk;
  walk.SetPath(line);
  const struct {
    LVector3 point, position;
    int32_t segment;
  } cases[] = {{V(5, 0, 1), V(5, 0, 0), 2},
               {V(1, 0, 1), V(1, 0, 0), 0},
               // As far from the first corner as from the second: the first one's segment.
               {V(1, 0, 0), V(1, 0, 0), 0},
               {V(6, 0, 1), V(6, 0, 1), 3}};
  for (const auto& [point, position, segment] : cases) {
    walk.MoveToLocallyClosestPoint(point);
    EXPECT_EQ(walk.position(), position);
    EXPECT_EQ(walk.segmentIndex(), segment);
  }
  // The walker stands on segment 3 after the loop. Segment 2 runs from x = 4 to x = 6, and 4 is
  // the closest it comes to x = 1.
  walk.MoveToLocallyClosestPoint(V(1, 0, 0), true, false);
  EXPECT_EQ(walk.position(), V(4, 0, 0)) << "it looks at the segment before its own, no further";
}

}  // namespace navigation
