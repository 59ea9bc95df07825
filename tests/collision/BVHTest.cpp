/*
 * Tests the tree that InitBVHAccel builds over pointers to shapes, and its two ray queries:
 * Intersect gives the nearest distance, IntersectP tells whether anything is hit within an
 * interval. Small scenes pin the layout of the nodes, the leaf limit and the ends of the interval.
 * A random scene compares the tree with a walk over all shapes.
 */
#include <gmock/gmock.h>

#include <memory>

#include "collision/Capsule.h"
#include "collision/Intersections.h"
#include "collision/NotImplementedError.h"
#include "collision/Sphere.h"
#include "collision/unused/BVH.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {

namespace {

AABB Cube(double x) {
  return {V(x - 0.5, -0.5, -0.5), V(x + 0.5, 0.5, 0.5)};
}

}  // namespace

TEST(BVHTest, TheLowerShapesComeFirst) {
  const AABB high = Cube(5), low = Cube(0);
  const BaseShape* const shapes[] = {&high, &low};
  BVH bvh;
  bvh.InitBVHAccel(shapes);
  ASSERT_EQ(bvh.nodes().size(), 3u);
  // The root splits along x and holds no shapes itself. Its first child follows it directly at
  // index 1, so just the index of the second child, 2, is stored.
  EXPECT_EQ(bvh.nodes()[0].axis, 0);
  EXPECT_EQ(bvh.nodes()[0].nShapes, 0);
  EXPECT_EQ(bvh.nodes()[0].secondChildOffset, 2);
  EXPECT_EQ(bvh.nodes()[0].bounds.max, V(5.5, 0.5, 0.5));
  EXPECT_THAT(bvh.Shapes(), testing::ElementsAre(&low, &high));
}

TEST(BVHTest, ShapesInOnePlace) {
  const AABB cube = Cube(0);
  const std::vector<const BaseShape*> shapes(5, &cube);
  BVH bvh;
  // A split costs more than it saves, but a leaf has a limit.
  bvh.InitBVHAccel(shapes, 1000);
  // Five boxes fit the limit of 1000 and stay in one leaf. With a limit of 4 they have to be
  // split, although their centres coincide.
  EXPECT_EQ(bvh.nodes().size(), 1u);
  bvh.InitBVHAccel(shapes, 4);
  EXPECT_EQ(bvh.Shapes().size(), 5u);
  EXPECT_GT(bvh.nodes().size(), 1u);

  const std::vector<const BaseShape*> many(1000, &cube);
  bvh.InitBVHAccel(many, 1000);
  for (const LinearBVHNode& node : bvh.nodes()) EXPECT_LE(node.nShapes, 255);
}

TEST(BVHTest, RayAndBox) {
  const auto meets = [](const LVector3& o, const LVector3& d, double maxt) {
    const LVector3 inv(1 / d.x, 1 / d.y, 1 / d.z);
    const LFloat zero;
    return BVH::IntersectP(AABB(V(0, 0, 0), V(1, 1, 1)), Ray(o, d), inv,
                           {inv.x < zero, inv.y < zero, inv.z < zero}, zero, F(maxt));
  };
  // On each axis the ray enters the box at t = 5 and leaves it at 6, so an end at 10 gives a hit
  // and an end at 4 falls short.
  EXPECT_TRUE(meets(V(-5, -5, -5), V(1, 1, 1), 10));
  EXPECT_FALSE(meets(V(-5, -5, -5), V(1, 1, 1), 4));
  EXPECT_FALSE(meets(V(-5, -5, -5), V(-1, -1, -1), 10));
  // Along an axis.
  EXPECT_TRUE(meets(V(-5, 0.5, 0.5), V(1, 0, 0), 10));
  EXPECT_FALSE(meets(V(-5, 1.5, 0.5), V(1, 0, 0), 10));
}

TEST(BVHTest, FindsTheNearestOfAllHits) {
  Draws draws(23);
  std::vector<std::unique_ptr<BaseShape>> owned;
  std::vector<const BaseShape*> shapes;
  for (int i = 0; i < 300; ++i) {
    const OBB box = draws.Box(40, 2);
    if (i % 4 == 0) owned.push_back(std::make_unique<Sphere>(box.c, box.e.x));
    if (i % 4 == 1) owned.push_back(std::make_unique<AABB>(box.c - box.e, box.c + box.e));
    if (i % 4 == 2) owned.push_back(std::make_unique<OBB>(box));
    if (i % 4 == 3) owned.push_back(std::make_unique<Capsule>(box.c, box.e, F(1)));
    shapes.push_back(owned.back().get());
  }
  BVH bvh;
  bvh.InitBVHAccel(shapes);

  int hits = 0;
  for (int i = 0; i < 400; ++i) {
    const LVector3 o = draws.Point(50);
    const LVector3 d = (draws.Point(40) - o).normalized();
    double nearest = 1000;
    for (const BaseShape* shape : shapes) {
      // A capsule matches none of the casts below and leaves t at 1000. It counts as missed here,
      // and the tree must not report it either.
      LFloat t = F(1000);
      LVector3 p;
      if (const auto* sphere = dynamic_cast<const Sphere*>(shape)) {
        if (!Utils::IntersectRaySphere(o, d, *sphere, t, p)) continue;
      } else if (const auto* aabb = dynamic_cast<const AABB*>(shape)) {
        if (!Utils::IntersectRayAABB(o, d, *aabb, t, p)) continue;
      } else if (const auto* obb = dynamic_cast<const OBB*>(shape)) {
        if (!Utils::IntersectRayOBB(o, d, *obb, t, p)) continue;
      }
      nearest = std::min(nearest, Real(t));
    }
    LFloat isect;
    ASSERT_EQ(bvh.Intersect(Ray(o, d), isect), nearest < 1000) << "ray " << i;
    if (nearest == 1000) continue;
    ++hits;
    // The turned boxes' own test measures the distance.
    ASSERT_NEAR(Real(isect), nearest, 0.5) << "ray " << i;
    // The margin of 0.6 is wider than the tolerance of 0.5 above. For a hit at 0.4 the shortened
    // interval would end at -0.2, so such close hits are left out.
    if (nearest < 1) continue;
    ASSERT_TRUE(bvh.IntersectP(Ray(o, d), F(0), F(nearest + 0.6))) << "ray " << i;
    ASSERT_FALSE(bvh.IntersectP(Ray(o, d), F(0), F(nearest - 0.6))) << "ray " << i;
  }
  EXPECT_GT(hits, 50);
}

TEST(BVHTest, AnIntervalLeavesOutWhatLiesBeforeIt) {
  const AABB near = Cube(2), far = Cube(9);
  const BaseShape* const shapes[] = {&near, &far};
  BVH bvh;
  bvh.InitBVHAccel(shapes);
  const Ray ray(V(0, 0, 0), V(1, 0, 0));
  // The boxes cover 1.5 to 2.5 and 8.5 to 9.5 along the ray: 3 to 8 lies in the gap, while 3 to 9
  // reaches the second box.
  EXPECT_FALSE(bvh.IntersectP(ray, F(3), F(8)));
  EXPECT_TRUE(bvh.IntersectP(ray, F(3), F(9)));
}

TEST(BVHTest, NoShapesAndShapesWithoutBounds) {
  BVH bvh;
  bvh.InitBVHAccel({});
  LFloat isect;
  EXPECT_FALSE(bvh.Intersect(Ray(V(0, 0, 0), V(1, 0, 0)), isect));
  const Ray ray;
  const BaseShape* const shapes[] = {&ray};
  EXPECT_THROW(bvh.InitBVHAccel(shapes), NotImplementedError);
}

}  // namespace Lockstep::Collision
