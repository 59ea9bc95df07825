/*
 * Checks a loose quadtree of collider bounds: how its root grows and shrinks, when nodes split and
 * merge, and what region and ray queries return. Add stores a new proxy and files it in the tree,
 * and Find turns the ids that come back into positions in `proxies`. This needs ids in unbroken
 * order, so within a test proxies should be made through Add alone. Some tests also compare the
 * order of the results, because it shows which node holds what. The last test compares the tree
 * with a plain list over many random steps.
 */
#include "collision/2d/BoundsQuadTree.h"

#include <gmock/gmock.h>

#include "tests/collision/2d/Values2D.h"

namespace Lockstep::Collision2D {
namespace {

using testing::ElementsAre;

LRect Box(double x, double y, double size) {
  return {F(x), F(y), F(size), F(size)};
}

class BoundsQuadTreeTest : public testing::Test {
 protected:
  LogLines log;
  // Declared before the tree, which points to them.
  std::vector<std::shared_ptr<ColliderProxy>> proxies;
  // Raw(1250) is 0.125, a looseness below the lower limit. The tree works with 1 instead, so its
  // bounds are exactly 150 wide.
  BoundsQuadTree tree{F(150), P(0, 0), F(1), Raw(1250)};

  // Numbered from 0 within a test.
  int32_t Add(const LRect& bounds, bool fits = true) {
    // The tree goes by the bounds it is given and not by the circle, so the same proxy shape
    // serves for any place.
    proxies.push_back(MakeCircle(1, P(0, 0)));
    EXPECT_EQ(tree.Add(*proxies.back(), bounds), fits);
    return static_cast<int32_t>(proxies.size()) - 1;
  }
  std::vector<int32_t> Find(const LRect& region) const {
    std::vector<int32_t> found;
    tree.GetColliding(found, region);
    // Needs an earlier Add, because the first proxy's id is the base of the numbering.
    for (int32_t& id : found) id -= proxies[0]->Id;
    return found;
  }
};

TEST_F(BoundsQuadTreeTest, LoosenessGoesFromOneToTwo) {
  EXPECT_EQ(tree.GetMaxBounds(), Box(-75, -75, 150));
  // A looseness of 1.25 widens 150 to 187.5, spread evenly around the centre.
  EXPECT_EQ(BoundsQuadTree(F(150), P(0, 0), F(1), F(1.25)).GetMaxBounds(), Box(-93.75, -93.75, 187.5));
}

TEST_F(BoundsQuadTreeTest, GrowsTowardsWhatTouchesItsEdgeAndShrinksAgain) {
  Add(Box(70, 70, 5));
  // The box ends at 75, right on the edge, and that doesn't count as inside. The root doubles
  // towards it and now runs from -75 to 225.
  EXPECT_EQ(tree.GetMaxBounds(), Box(-75, -75, 300));
  Add(Box(-80, 0, 1));
  // The second box lies to the left, so this time the root doubles towards the lower left: 225 -
  // 600 = -375.
  EXPECT_EQ(tree.GetMaxBounds(), Box(-375, -375, 600));
  EXPECT_THAT(Find(Box(-90, -10, 200)), ElementsAre(1, 0));
  EXPECT_TRUE(tree.Remove(*proxies[1]));
  EXPECT_FALSE(tree.Remove(*proxies[1]));
  EXPECT_EQ(tree.Count(), 1);
  EXPECT_EQ(tree.GetMaxBounds(), Box(-75, -75, 300));
  EXPECT_THAT(Find(Box(-90, -10, 200)), ElementsAre(0));
}

// It may lie anywhere on a centre line while all else is in one quarter.
TEST_F(BoundsQuadTreeTest, ARootWithObjectsOfItsOwnStays) {
  Add(Box(100, 100, 1));  // the root: (-75, -75) to (225, 225)
  Add(Box(74, 74, 2));    // on its centre
  // All eight lie below the centre (75, 75) in one quarter, and they are enough to split the root.
  for (int32_t i = 0; i < 8; ++i) Add(Box(10 + i * 5, 10, 1));
  ASSERT_TRUE(tree.Remove(*proxies[0]));
  // Shrinking to the crowded quarter would cut off object 1, which spans 74 to 76 across the
  // centre.
  EXPECT_EQ(tree.GetMaxBounds(), Box(-75, -75, 300));
  EXPECT_THAT(Find(Box(70, 70, 10)), ElementsAre(1));
}

TEST_F(BoundsQuadTreeTest, WhatIsTooFarAwayIsKeptButTheTreeStays) {
  Add(Box(0, 0, 1));
  // Twenty doublings of 150 reach about 1.6e8, short of 1e9. Add returns false, yet the object is
  // counted, and the root goes back to its old size.
  const int32_t far = Add(Box(1e9, 0, 1), false);
  EXPECT_THAT(log.lines,
              ElementsAre("Aborted Add operation as it seemed to be going on forever (20) attempts "
                          "at growing the octree."));
  EXPECT_EQ(tree.GetMaxBounds(), Box(-75, -75, 150));
  EXPECT_EQ(tree.Count(), 2);
  // It comes back.
  tree.UpdateObj(*proxies[1], Box(5, 5, 1));
  EXPECT_THAT(Find(Box(-9, -9, 18)), ElementsAre(0, far));
}

TEST_F(BoundsQuadTreeTest, SplitsAtTheSeventhAndMergesAtSix) {
  // One in each quarter, by turns, and one over the centre.
  const LRect places[] = {Box(-20, -20, 1), Box(20, 20, 1),   Box(20, -20, 1), Box(-20, 20, 1),
                          Box(-1, -1, 2),   Box(-30, -20, 1), Box(30, 20, 1)};
  const LRect all = Box(-70, -70, 140);
  for (size_t i = 0; i < 6; ++i) Add(places[i]);
  EXPECT_THAT(Find(all), ElementsAre(0, 1, 2, 3, 4, 5));
  Add(places[6]);
  // Object 4 lies across the centre, stays in the root and comes first. The quarters follow: 5 and
  // 0, then 2, then 3, then 1 and 6. The split takes objects from the back, hence 5 before 0, and
  // the seventh is added after it.
  EXPECT_THAT(Find(all), ElementsAre(4, 5, 0, 2, 3, 1, 6));
  tree.Remove(*proxies[2]);
  // With six left the quarters are folded into the root, again from the back, so 5, 0 becomes 0, 5
  // and 1, 6 becomes 6, 1.
  EXPECT_THAT(Find(all), ElementsAre(4, 0, 5, 3, 6, 1));
  // Within its node an object keeps its place.
  tree.UpdateObj(*proxies[0], Box(40, 40, 1));
  EXPECT_THAT(Find(all), ElementsAre(4, 0, 5, 3, 6, 1));
  EXPECT_TRUE(tree.IsColliding(*proxies[1], Box(40, 40, 1)));
  // The region equals the proxy's own bounds, and a proxy doesn't collide with itself.
  EXPECT_FALSE(tree.IsColliding(*proxies[0], Box(40, 40, 1)));
}

TEST_F(BoundsQuadTreeTest, RaysHitTheNearestBounds) {
  LFloat t;
  int32_t id = 0;
  const Ray2D ray{P(-60, 0), P(1, 0)};
  EXPECT_FALSE(tree.Raycast(ray, F(50), t, id));
  EXPECT_EQ(t, F(50));
  EXPECT_EQ(id, INT32_MAX);
  // The boxes come nearer one by one, so the nearest is the last one added, at x = -40, which is
  // 20 from the start of the ray.
  for (int32_t i = 0; i < 10; ++i) Add(Box(50 - i * 10, -1, 2));
  EXPECT_TRUE(tree.Raycast(ray, LFloat::MaxValue, t, id));
  EXPECT_EQ(t, F(20));
  EXPECT_EQ(id, proxies[9]->Id);
  // The limit is exclusive: a hit at exactly 20 doesn't count.
  EXPECT_FALSE(tree.Raycast(ray, F(20), t, id));
}

// The same as a plain list, whatever comes, moves and goes.
TEST_F(BoundsQuadTreeTest, FindsWhatAListFinds) {
  Draws draws(5);
  std::vector<LRect> bounds;
  std::vector<bool> present;
  const auto place = [&] {
    // About one place in ten is far outside the first root of 150, so the tree has to grow and
    // shrink along the way.
    const double reach = draws.Between(0, 10) < F(1) ? 2000 : 70;
    const Collision::LVector3 corner = draws.Point(reach);
    return LRect(corner.x, corner.z, draws.Between(0.1, 20), draws.Between(0.1, 20));
  };
  for (int32_t step = 0; step < 3000; ++step) {
    if (proxies.size() < 60) {
      bounds.push_back(place());
      present.push_back(true);
      Add(bounds.back());
    }
    // Cuts the raw fixed-point value to a whole number; the remainder keeps the index in range if
    // the draw lands on its upper end.
    const auto i = static_cast<size_t>(draws.Between(0, static_cast<double>(proxies.size()))._val / 10000) %
                   proxies.size();
    if (present[i] && draws.Between(0, 1) < F(0.3)) {
      EXPECT_TRUE(tree.Remove(*proxies[i]));
      present[i] = false;
    } else {
      bounds[i] = place();
      // Also brings back a proxy that was removed earlier, so no second Add is needed.
      tree.UpdateObj(*proxies[i], bounds[i]);
      present[i] = true;
    }
    const LRect region = place();
    std::vector<int32_t> expected;
    for (size_t k = 0; k < proxies.size(); ++k) {
      if (present[k] && bounds[k].Overlaps(region)) expected.push_back(static_cast<int32_t>(k));
    }
    // Compared without order, since the tree's order depends on how its nodes have split.
    ASSERT_THAT(Find(region), testing::UnorderedElementsAreArray(expected)) << step;
    ASSERT_EQ(tree.Count(), std::count(present.begin(), present.end(), true));
  }
}

}  // namespace
}  // namespace Lockstep::Collision2D
