/*
 * Tests where rays, lines and segments meet boxes, spheres, planes, triangles, quads, cylinders
 * and polyhedra. The functions return whether there is a hit and write the parameter and point to
 * out arguments, so many tests also fix what those hold after a miss. Most expected values are
 * worked out by hand for simple shapes, and some include the rounding of fixed-point division.
 * Turned boxes are checked with random rays against a slow walk in floating point instead.
 */
#include <gtest/gtest.h>

#include "collision/Intersections.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision::Utils {

// Here tmin counts multiples of d, not distance. After a miss p is the origin of the ray, while
// tmin keeps what was found so far: 2 for the ray above the slab, from the x axis. In the rounded
// case 1 / 3 becomes 0.3333, so tmin is 3 * 0.3333 = 0.9999 and the point is 3 * 0.9999 = 2.9997.
TEST(IntersectionsTest, RayAndAABB) {
  const struct {
    const char* what;
    LVector3 o, d;
    AABB box;
    bool hit;
    LFloat tmin;
    LVector3 p;
  } cases[] = {
      {"ahead", V(0, 0, 0), V(1, 0, 0), {V(2, -1, -1), V(3, 1, 1)}, true, F(2), V(2, 0, 0)},
      {"above the slab", V(0, 2, 0), V(1, 0, 0), {V(2, -1, -1), V(3, 1, 1)}, false, F(2), V(0, 2, 0)},
      {"from inside", V(2.5, 0, 0), V(1, 1, 0), {V(2, -1, -1), V(3, 1, 1)}, true, F(0), V(2.5, 0, 0)},
      {"behind", V(5, 0, 0), V(1, 0, 0), {V(2, -1, -1), V(3, 1, 1)}, false, F(0), V(5, 0, 0)},
      // 1 / 3 is rounded down before it is used.
      {"rounded", V(0, 0, 0), V(3, 0, 0), {V(3, -1, -1), V(4, 1, 1)}, true, Raw(9999), RawV(29997, 0, 0)},
  };
  for (const auto& [what, o, d, box, hit, tmin, p] : cases) {
    // Fresh for each case, so that a value left by the case before cannot pass as a result of this
    // one.
    LFloat gotT;
    LVector3 gotP;
    EXPECT_EQ(IntersectRayAABB(o, d, box, gotT, gotP), hit) << what;
    EXPECT_EQ(gotT, tmin) << what;
    EXPECT_EQ(gotP, p) << what;
  }
}

TEST(IntersectionsTest, RayAndOBB) {
  // The third axis points along x and has the half-size 2, so the box spans x from 3 to 7. Pairing
  // the sizes with the world axes instead would put the near face at 4.
  const OBB box(V(5, 0, 0), {LVector3::forward, LVector3::up, LVector3::right}, V(1, 1, 2));
  LFloat tmin;
  LVector3 p;
  EXPECT_TRUE(IntersectRayOBB(V(0, 0, 0), V(1, 0, 0), box, tmin, p));
  EXPECT_EQ(tmin, F(3));
  EXPECT_EQ(p, V(3, 0, 0));
  // Still the distance for a direction of another length.
  EXPECT_TRUE(IntersectRayOBB(V(0, 0, 0), V(2, 0, 0), box, tmin, p));
  EXPECT_EQ(tmin, F(3));
  EXPECT_FALSE(IntersectRayOBB(V(0, 0, 0), V(-1, 0, 0), box, tmin, p));
  EXPECT_EQ(tmin, F(0));
}

// Walks along each ray in small steps to see where it enters.
TEST(IntersectionsTest, RaysAtTurnedBoxes) {
  Draws draws(17);
  int hits = 0;
  for (int i = 0; i < 1000; ++i) {
    const OBB box = draws.Box(3, 2);
    const LVector3 o = draws.Point(8);
    // Aiming at a point near the boxes makes hits frequent. The unit length lets tmin be compared
    // with the walked distance.
    const LVector3 d = (draws.Point(3) - o).normalized();
    double closest = 100;
    double entry = -1;
    // No point of a box is more than 23 away from the origin of a ray, so 30 is far enough to find
    // an entry.
    for (double t = 0; t < 30 && entry < 0; t += 0.02) {
      const double distance = DistanceToBox(Real(o) + Real(d) * t, box);
      closest = std::min(closest, distance);
      if (distance == 0) entry = t;
    }
    LFloat tmin;
    LVector3 p;
    const bool hit = IntersectRayOBB(o, d, box, tmin, p);
    if (entry < 0) {
      // Only a ray that stays clearly away must miss. One that passes within 0.05 may cut a corner
      // between two steps, so it is left undecided.
      if (closest > 0.05) {
        ASSERT_FALSE(hit) << "ray " << i;
      }
      continue;
    }
    ++hits;
    ASSERT_TRUE(hit) << "ray " << i;
    // The tolerance covers the step of 0.02 and the rounding of the fixed-point result.
    ASSERT_NEAR(Real(tmin), entry, 0.05) << "ray " << i;
    ASSERT_NEAR(Length(Real(p) - (Real(o) + Real(d) * entry)), 0, 0.05) << "ray " << i;
  }
  // Guards against draws in which hardly any ray hits, which would leave the checks above idle.
  EXPECT_GT(hits, 100);
}

TEST(IntersectionsTest, RayAndSphere) {
  const Sphere unit(V(0, 0, 0), F(1));
  LFloat t;
  LVector3 q;
  // From z = -5 the surface at z = -1 is 4 away. A ray that starts inside gives 0, and one that
  // misses leaves q at its origin.
  EXPECT_TRUE(IntersectRaySphere(V(0, 0, -5), V(0, 0, 1), unit, t, q));
  EXPECT_EQ(t, F(4));
  EXPECT_EQ(q, V(0, 0, -1));
  EXPECT_TRUE(IntersectRaySphere(V(0, 0, 0), V(0, 0, 1), unit, t, q));
  EXPECT_EQ(t, F(0));
  EXPECT_FALSE(IntersectRaySphere(V(0, 0, -5), V(0, 0, -1), unit, t, q));
  EXPECT_FALSE(IntersectRaySphere(V(0, 2, -5), V(0, 0, 1), unit, t, q));
  EXPECT_EQ(q, V(0, 2, -5));
}

TEST(IntersectionsTest, RaysAndSegmentsAtPlanes) {
  const Plane ground(V(0, 1, 0), F(0));
  LFloat t;
  LVector3 q;
  // The ray reaches only as far as d is long. The plane is 2 lengths away, so this is a miss,
  // though t still says 2. With a d of length 4 it is met at 2 / 4 = 0.5.
  EXPECT_FALSE(IntersectRayPlane(V(0, 2, 0), V(0, -1, 0), ground, t, q));
  EXPECT_EQ(t, F(2));
  EXPECT_EQ(q, V(0, 2, 0));
  EXPECT_TRUE(IntersectRayPlane(V(0, 2, 0), V(0, -4, 0), ground, t, q));
  EXPECT_EQ(t, F(0.5));
  EXPECT_EQ(q, V(0, 0, 0));
  // A ray parallel to the plane counts as a hit, with q at its origin.
  EXPECT_TRUE(IntersectRayPlane(V(0, 2, 0), V(1, 0, 0), ground, t, q));
  EXPECT_EQ(q, V(0, 2, 0));

  // From y = 3 to y = -1 the ground is met after 3 of 4 units. The next call gives the plane y = 1
  // by three points.
  EXPECT_TRUE(IntersectSegmentPlane(V(1, 3, 0), V(1, -1, 0), ground, t, q));
  EXPECT_EQ(t, F(0.75));
  EXPECT_TRUE(IntersectSegmentPlane(V(1, 3, 0), V(1, -1, 0), V(0, 1, 0), V(0, 1, 5), V(5, 1, 0), t, q));
  EXPECT_EQ(q, V(1, 1, 0));
}

TEST(IntersectionsTest, CapsulesAreTransparent) {
  // Starts at 5 so that the reset to 0 can be seen.
  LFloat t = F(5);
  EXPECT_FALSE(IntersectRayCapsule(V(0, 0, -5), V(0, 0, 1), V(0, 1, 0), V(0, -1, 0), F(1), t));
  EXPECT_EQ(t, F(0));
}

TEST(IntersectionsTest, Triangles) {
  const LVector3 a = V(0, 0, 0), b = V(4, 0, 0), c = V(0, 4, 0);
  LFloat u, v, w, t;
  // The normal points to +z.
  ASSERT_TRUE(IntersectSegmentTriangle(V(1, 2, 1), V(1, 2, -3), a, b, c, u, v, w, t));
  // 1 / 64 is 0.0156, so that 16 of it give 0.2496.
  EXPECT_EQ(t, F(0.2496));
  // v and w belong to b and c: at (1, 2) they are 16 / 64 and 32 / 64, each multiplied by the
  // rounded 0.0156. u takes the rest, 1 - 0.2496 - 0.4992, so the three still add up to 1.
  EXPECT_EQ(v, F(0.2496));
  EXPECT_EQ(w, F(0.4992));
  EXPECT_EQ(u, F(0.2512));
  // Misses in turn: coming from behind, passing outside because 3 + 2 is more than 4, and ending
  // above the triangle.
  EXPECT_FALSE(IntersectSegmentTriangle(V(1, 2, -3), V(1, 2, 1), a, b, c, u, v, w, t));
  EXPECT_FALSE(IntersectSegmentTriangle(V(3, 2, 1), V(3, 2, -3), a, b, c, u, v, w, t));
  EXPECT_FALSE(IntersectSegmentTriangle(V(1, 2, 3), V(1, 2, 1), a, b, c, u, v, w, t));

  // A line goes on beyond its two points, so it hits although both lie above the triangle.
  ASSERT_TRUE(IntersectLineTriangle(V(1, 2, 3), V(1, 2, 2), a, b, c, u, v, w));
  EXPECT_EQ(u, F(0.25));
  EXPECT_EQ(v, F(0.25));
  EXPECT_EQ(w, F(0.5));
  EXPECT_FALSE(IntersectLineTriangle(V(3, 2, 3), V(3, 2, 2), a, b, c, u, v, w));
  // Within the triangle's plane.
  EXPECT_TRUE(IntersectLineTriangle(V(9, 9, 0), V(9, 8, 0), a, b, c, u, v, w));
  EXPECT_EQ(u, F(0));
}

TEST(IntersectionsTest, Quads) {
  const LVector3 a = V(0, 0, 0), b = V(2, 0, 0), c = V(2, 2, 0), d = V(0, 2, 0);
  LVector3 r;
  // One line through each half, and one beside each.
  EXPECT_TRUE(IntersectLineQuad(V(1.5, 0.5, 3), V(1.5, 0.5, 2), a, b, c, d, r));
  EXPECT_EQ(r, V(1.5, 0.5, 0));
  EXPECT_TRUE(IntersectLineQuad(V(0.5, 1.5, 3), V(0.5, 1.5, 2), a, b, c, d, r));
  EXPECT_EQ(r, V(0.5, 1.5, 0));
  EXPECT_FALSE(IntersectLineQuad(V(2.5, 0.5, 3), V(2.5, 0.5, 2), a, b, c, d, r));
  EXPECT_FALSE(IntersectLineQuad(V(-0.5, 1.5, 3), V(-0.5, 1.5, 2), a, b, c, d, r));
  // After a miss r holds the first point of the line.
  EXPECT_EQ(r, V(-0.5, 1.5, 3));
}

TEST(IntersectionsTest, Cylinder) {
  const struct {
    const char* what;
    LVector3 sa, sb;
    bool hit;
    LFloat t;
  } cases[] = {
      {"the side", V(-4, 1, 0), V(4, 1, 0), true, F(0.375)},
      {"past the side", V(-4, 1, 1.5), V(4, 1, 1.5), false, F(0)},
      {"beyond p", V(-4, -1, 0), V(4, -1, 0), false, F(0)},
      {"beyond q", V(-4, 3, 0), V(4, 3, 0), false, F(0)},
      {"down the axis, through p", V(0.5, -1, 0), V(0.5, 3, 0), true, F(0.25)},
      {"down the axis, through q", V(0.5, 3, 0), V(0.5, -1, 0), true, F(0.25)},
      {"along the axis, inside", V(0.5, 1, 0), V(0.5, 1.5, 0), true, F(0)},
      {"along the axis, outside", V(1.5, 1, 0), V(1.5, 1.5, 0), false, F(0)},
      {"slanting through the end p", V(-1.5, -1, 0), V(0.5, 1, 0), true, F(0.5)},
      {"slanting through the end q", V(-1.5, 3, 0), V(0.5, 1, 0), true, F(0.5)},
  };
  // The cylinder has radius 1 and runs from y = 0 to y = 2. The side is met at x = -1, after 3 of
  // 8 units. The slanting segments cross the side's radius beyond the end, at 0.25, and enter
  // through the flat end at 0.5. The parameter is compared only for hits.
  for (const auto& [what, sa, sb, hit, t] : cases) {
    LFloat got;
    EXPECT_EQ(IntersectSegmentCylinder(sa, sb, V(0, 0, 0), V(0, 2, 0), F(1), got), hit) << what;
    if (hit) {
      EXPECT_EQ(got, t) << what;
    }
  }
}

TEST(IntersectionsTest, Polyhedron) {
  // Four faces bound x and y to -1 to 1 and leave z open. A segment is cut down face by face to
  // the part between first and last.
  const Plane slab[] = {{V(1, 0, 0), F(1)}, {V(-1, 0, 0), F(1)}, {V(0, 1, 0), F(1)}, {V(0, -1, 0), F(1)}};
  LFloat first, last;
  EXPECT_TRUE(IntersectSegmentPolyhedron(V(-2, 0, 0), V(2, 0, 0), slab, first, last));
  EXPECT_EQ(first, F(0.25));
  EXPECT_EQ(last, F(0.75));
  // Parallel to a face, outside it.
  EXPECT_FALSE(IntersectSegmentPolyhedron(V(-2, 3, 0), V(2, 3, 0), slab, first, last));
  // It passes y = 1 after a third of its length but x = -1 only after two thirds, so it would
  // leave before it enters.
  EXPECT_FALSE(IntersectSegmentPolyhedron(V(-3, 0, 0), V(0, 3, 0), slab, first, last));
  // With no faces nothing is cut off, and the whole segment remains.
  EXPECT_TRUE(IntersectSegmentPolyhedron(V(0, 0, 0), V(0, 3, 0), {}, first, last));
  EXPECT_EQ(last, F(1));
}

}  // namespace Lockstep::Collision::Utils
