/*
 * Tests a grid that files objects by size and position and reports which of them touch. Helpers
 * build objects from plain numbers and turn the grid's callbacks into sorted containers, which the
 * tests compare with written-out results. The grid remembers contacts from one full search to the
 * next, so a sweep changes its state as well as reading it, and the order of sweeps within a test
 * matters. After an object in the grid moves or changes size, the grid has to be told before the
 * next search.
 */
#include <gmock/gmock.h>

#include <map>
#include <memory>
#include <set>

#include "collision/unused/HierachyGrid.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {

namespace {

const auto kTouch = [](CObject&, CObject&) { return true; };

std::unique_ptr<CObject> Make(const LVector3& pos, double radius, uint8_t layer = 0) {
  auto obj = std::make_unique<CObject>(layer);
  obj->pos = pos;
  obj->radius = F(radius);
  return obj;
}

// Searches the whole grid for collisions. Returns the kind of each one by the ids of its two objects.
std::map<std::pair<int, int>, int> Sweep(HierachyGrid& grid) {
  std::map<std::pair<int, int>, int> events;
  grid.CheckAllCollision(kTouch, [&](CObject& other, CObject& obj, int32_t kind) {
    // The smaller id goes first, so a pair has one key from whichever side it is found, and a
    // second report of it fails to insert.
    EXPECT_TRUE(events.emplace(std::minmax(other.ID, obj.ID), kind).second) << "a pair was reported twice";
  });
  return events;
}

// Returns the ids of the objects that obj touches. The set drops repeats, so a double report would
// not show here as it does in Sweep.
std::set<int> Near(HierachyGrid& grid, CObject& obj) {
  std::set<int> ids;
  grid.CheckCollision(
      obj, kTouch, [&](CObject& other, CObject&, int32_t) { ids.insert(other.ID); }, false);
  return ids;
}

}  // namespace

TEST(CObjectTest, IdsStartAgainAfterTheLargest) {
  // The counter is shared by all objects, so it is put back at the end. EXPECT carries on after a
  // mismatch, so the restoring line is still reached.
  const int32_t before = CObject::SID;
  CObject::SID = INT32_MAX - 1;
  EXPECT_EQ(CObject(0).ID, INT32_MAX);
  EXPECT_EQ(CObject(0).ID, 1);
  CObject::SID = before;
}

// The bit is the layer plus one, wrapped at 32: layer 0 gives bit 1, layer 30 gives bit 31, and
// layer 31 comes round to bit 0.
TEST(CObjectTest, LayerMasks) {
  EXPECT_EQ(CObject(0).LayerMask(), 2u);
  EXPECT_EQ(CObject(30).LayerMask(), 1u << 31);
  EXPECT_EQ(CObject(31).LayerMask(), 1u);
}

// A cell is x, y and level. The level grows with the radius: 0.5 is still level 0, and 0.5001 is
// level 1. The results fit cells of side 4 at level 0 that double with each level, with the
// quotient cut toward zero: -17 / 16 gives -1, where rounding down would give -2.
TEST(HierachyGridTest, LevelsAndCells) {
  const struct {
    double x, radius;
    Cell cell;
  } cases[] = {{-1, 0.5, {0, 0, 0}},
               {9, 0.5, {2, 0, 0}},
               {9, 0.5001, {1, 0, 1}},
               {-17, 1.5, {-1, 0, 2}},
               {130, 8, {2, 0, 4}}};
  for (const auto& [x, radius, cell] : cases) {
    EXPECT_EQ(HierachyGrid::ComputeCellPos(*Make(V(x, 0, 0), radius)), cell) << x << " " << radius;
  }
  EXPECT_EQ(HierachyGrid::ComputeHashBucketIndex({1, 0, 0}), 835);
  const auto a = Make({}, 1), b = Make({}, 1);
  a->ID = 7;
  b->ID = 3;
  // The smaller id fills the low 32 bits and the larger one the high bits, so both argument orders
  // give the same key.
  EXPECT_EQ(HierachyGrid::ComputeColisionPairKey(*a, *b), 3 + 7 * (int64_t{1} << 32));
  EXPECT_EQ(HierachyGrid::ComputeColisionPairKey(*b, *a), 3 + 7 * (int64_t{1} << 32));
}

TEST(HierachyGridTest, RefusesWhatItCannotHold) {
  HierachyGrid grid;
  const auto obj = Make({}, 8.0001);
  EXPECT_THROW(grid.AddObject(*obj), std::invalid_argument);
  obj->radius = LFloat::FLT_MAX;
  EXPECT_THROW(grid.AddObject(*obj), std::invalid_argument);
  obj->radius = F(1);
  // This succeeds without a removal first, so the refused attempts above left nothing behind.
  grid.AddObject(*obj);
  EXPECT_THROW(grid.AddObject(*obj), std::invalid_argument);
  grid.RemoveObject(*obj);
  // Removing an object that is no longer in the grid does nothing, and the object can be added
  // again afterwards.
  grid.RemoveObject(*obj);
  grid.AddObject(*obj);
}

TEST(HierachyGridTest, TouchingIsWidenedByOneRawUnit) {
  HierachyGrid grid;
  // The radii add up to 2, and a distance of 2.0001 still counts. The z of 99 shows that only x
  // and y are compared.
  const auto a = Make(V(0, 0, 0), 1), b = Make(V(2.0001, 0, 99), 1);
  grid.AddObject(*a);
  grid.AddObject(*b);
  EXPECT_THAT(Near(grid, *a), testing::ElementsAre(b->ID));
  b->pos = V(2.0002, 0, 0);
  grid.OnObjectMoved(*b);
  EXPECT_THAT(Near(grid, *a), testing::IsEmpty());
}

TEST(HierachyGridTest, FarFromTheOriginTheyMeetAsWell) {
  HierachyGrid grid;
  // The centres are 10 apart and the radii add up to 16, so the large coordinates must not hide
  // the overlap.
  const auto a = Make(V(100000, 0, 0), 8), b = Make(V(100010, 0, 0), 8);
  grid.AddObject(*a);
  grid.AddObject(*b);
  EXPECT_THAT(Near(grid, *a), testing::ElementsAre(b->ID));
}

TEST(HierachyGridTest, LayersThatDoNotCollide) {
  HierachyGrid grid;
  const auto a = Make({}, 1, 0), b = Make({}, 1, 3);
  grid.AddObject(*a);
  grid.AddObject(*b);
  // The mask of the searching object's layer decides, so this works one way only: a no longer
  // finds b, but b still finds a.
  grid.targetMasks[0] = ~b->LayerMask();
  EXPECT_THAT(Near(grid, *a), testing::IsEmpty());
  EXPECT_THAT(Near(grid, *b), testing::ElementsAre(a->ID));
}

TEST(HierachyGridTest, PairsEnterStayAndExitOnce) {
  HierachyGrid grid;
  const auto a = Make(V(0, 0, 0), 1), b = Make(V(1, 0, 0), 1);
  grid.AddObject(*a);
  grid.AddObject(*b);
  // a was made first and has the smaller id, which matches the order of the keys in Sweep.
  const std::pair pair(a->ID, b->ID);
  using testing::ElementsAre;
  using testing::IsEmpty;
  using testing::Pair;
  EXPECT_THAT(Sweep(grid), ElementsAre(Pair(pair, HierachyGrid::ETriggerEnter)));
  EXPECT_THAT(Sweep(grid), ElementsAre(Pair(pair, HierachyGrid::ETriggerStay)));
  // Close by, and so far that neither finds the other.
  for (const double x : {3.0, 500.0}) {
    b->pos = V(x, 0, 0);
    grid.OnObjectMoved(*b);
    // The objects no longer touch, so the exit has to come from the pair remembered by the sweep
    // before. It is reported once and then forgotten.
    EXPECT_THAT(Sweep(grid), ElementsAre(Pair(pair, HierachyGrid::ETriggerExit)));
    EXPECT_THAT(Sweep(grid), IsEmpty());
    b->pos = V(1, 0, 0);
    grid.OnObjectMoved(*b);
    EXPECT_THAT(Sweep(grid), ElementsAre(Pair(pair, HierachyGrid::ETriggerEnter)));
  }
  // The loop ended with the pair in contact, yet removing one object drops the pair without an
  // exit event.
  grid.RemoveObject(*b);
  EXPECT_THAT(Sweep(grid), IsEmpty());
}

TEST(HierachyGridTest, AFailedSweepLeavesNoTrace) {
  HierachyGrid grid;
  const auto a = Make({}, 1), b = Make({}, 1);
  grid.AddObject(*a);
  grid.AddObject(*b);
  const auto fail = [](CObject&, CObject&) -> bool { throw std::runtime_error("test"); };
  EXPECT_THROW(grid.CheckAllCollision(fail, {}), std::runtime_error);
  EXPECT_EQ(Sweep(grid).size(), 1u);
}

// Objects of all sizes wander, grow and shrink; every sweep has to agree with testing all pairs.
TEST(HierachyGridTest, AgreesWithAllPairs) {
  Draws draws(31);
  HierachyGrid grid;
  std::vector<std::unique_ptr<CObject>> objects;
  for (int i = 0; i < 150; ++i) {
    objects.push_back(Make(draws.Point(60), 1));
    // Squaring gives radii from 0.01 to 7.84, below the limit of 8 and with small ones more
    // frequent.
    objects.back()->radius = LMath::Sqr(draws.Between(0.1, 2.8));
    grid.AddObject(*objects.back());
  }
  std::set<std::pair<int, int>> before;
  for (int round = 0; round < 30; ++round) {
    for (const auto& obj : objects) {
      obj->pos += draws.Point(5);
      // Only rounds 0, 3, 6 and so on change the radius. They need the other call, because the
      // level depends on the radius.
      if (round % 3 != 0) {
        grid.OnObjectMoved(*obj);
        continue;
      }
      obj->radius = LMath::Sqr(draws.Between(0.1, 2.8));
      grid.OnObjectMovedAndSizeChanged(*obj);
    }
    std::map<std::pair<int, int>, int> expected;
    std::set<std::pair<int, int>> now;
    for (const auto& a : objects) {
      for (const auto& b : objects) {
        if (a->ID >= b->ID) continue;
        const LFloat dist2 = LMath::Sqr(a->pos.x - b->pos.x) + LMath::Sqr(a->pos.y - b->pos.y);
        // The same rule as in the grid: no z, and the sum of the radii slightly widened.
        if (dist2 > LMath::Sqr(a->radius + b->radius + LFloat::EPSILON)) continue;
        const std::pair pair(a->ID, b->ID);
        now.insert(pair);
        expected[pair] = before.contains(pair) ? HierachyGrid::ETriggerStay : HierachyGrid::ETriggerEnter;
      }
    }
    for (const auto& pair : before) {
      if (!now.contains(pair)) expected[pair] = HierachyGrid::ETriggerExit;
    }
    // ASSERT stops at the first wrong round, since later rounds build on the contacts of this one.
    ASSERT_EQ(Sweep(grid), expected) << "round " << round;
    before = now;
  }
}

}  // namespace Lockstep::Collision
