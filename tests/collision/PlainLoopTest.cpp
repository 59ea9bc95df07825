// The collision world finds contacts and hits with search structures. These tests compare its results with
// those of simple loops over all colliders.
#include <gtest/gtest.h>

#include "collision/Intersections.h"
#include "collision/Overlaps.h"
#include "collision/VTCollisionSystem.h"
#include "tests/collision/Colliders.h"

namespace Lockstep::Collision {
namespace {

using Contact = std::tuple<int32_t, int32_t, ECollisionEvent>;

// Leaves out what this test does not need: colliders are neither removed nor disabled here, so an
// index serves as the id and only the moved flag matters.
struct PlainWorld {
  // In world order; their places are their ids.
  std::vector<VTColliderProxy*> colliders;
  std::vector<std::pair<int32_t, int32_t>> touching;

  // Returns the events in the order in which the world is to raise them: by mover, then by the
  // other's id, and at last the old pairs that no mover found, in their former order.
  std::vector<Contact> Tick() {
    std::vector<int32_t> movers;
    for (int32_t id = 0; id < std::ssize(colliders); ++id) {
      VTColliderProxy& one = At(id);
      if (one.IsStatic()) continue;
      one.DoUpdate();
      if (one.IsMoved()) movers.push_back(id);
      one.IsMoved(false);
    }
    const auto before = std::exchange(touching, {});
    std::vector<Contact> heard;
    const auto hear = [&](std::pair<int32_t, int32_t> pair, ECollisionEvent event) {
      if (event != ECollisionEvent::Exit) touching.push_back(pair);
      heard.emplace_back(pair.first, pair.second, event);
    };
    const auto touch = [&](int32_t a, int32_t b) {
      return VTColliderProxy::TestShapeWithShapeEx(At(a), At(b));
    };
    const auto has = [](const auto& pairs, const auto& pair) {
      return std::ranges::find(pairs, pair) != pairs.end();
    };
    for (const int32_t a : movers) {
      for (int32_t b = 0; b < std::ssize(colliders); ++b) {
        if (a == b || !Utils::TestSphereSphere(At(a).BoundSphere(), At(b).BoundSphere()) || !touch(a, b))
          continue;
        hear({a, b}, has(before, std::pair(a, b)) ? ECollisionEvent::Stay : ECollisionEvent::Enter);
      }
    }
    const auto found = touching;
    // These are pairs whose first collider has come to rest or has left the other. If 3 moved last
    // tick and now stands still, {3, 7} gets its Stay or Exit here.
    for (const auto& pair : before) {
      if (!has(found, pair))
        hear(pair, touch(pair.first, pair.second) ? ECollisionEvent::Stay : ECollisionEvent::Exit);
    }
    return heard;
  }

  // The first hit, or -1.
  int32_t Cast(const LVector3& o, const LVector3& d, LFloat maxDistance) const {
    // The lowest id wins, not the nearest box. Shapes that are neither OBB nor AABB never count as
    // hit.
    for (int32_t id = 0; id < std::ssize(colliders); ++id) {
      if (!At(id).IsStatic()) continue;
      const BaseShape& shape = *At(id).Collider();
      LFloat t;
      LVector3 p;
      const bool hits = shape.ColType() == EColType::OBB
                            ? Utils::IntersectRayOBB(o, d, static_cast<const OBB&>(shape), t, p)
                            : shape.ColType() == EColType::AABB &&
                                  Utils::IntersectRayAABB(o, d, static_cast<const AABB&>(shape), t, p);
      if (hits && (t < maxDistance || maxDistance == 0)) return id;
    }
    return -1;
  }

  VTColliderProxy& At(int32_t id) const { return *colliders[static_cast<size_t>(id)]; }
};

// Builds two equal sets of colliders, since both worlds change the colliders' own state, such as
// the moved flag, and would disturb each other on shared ones. The ids agree because both sides
// count in order of adding.
TEST(PlainLoopTest, TheWorldFindsWhatPlainLoopsFind) {
  engine::Registry::Add<VTColliderProxy>();
  const engine::World world;
  VTCollisionSystem system;
  PlainWorld plain;
  std::vector<VTColliderProxy*> colliders;
  std::vector<Contact> heard;
  system.funcGlobalOnTriggerEvent = [&](VTColliderProxy& a, VTColliderProxy& b, ECollisionEvent event) {
    heard.emplace_back(a.ID(), b.ID(), event);
  };
  Draws draws(1);
  // More than one block of the indices, and over more ground than their strips tell apart.
  for (int i = 0; i < 600; ++i) {
    const ColliderInfo info = DrawInfo(draws);
    // Two of three colliders stand at a twentieth of the drawn distance, which crowds them
    // together and makes contacts likely.
    const LVector3 place = draws.Point(300) * F(i % 3 == 0 ? 1 : 0.05);
    const LVector3 turn = draws.Point(180);
    for (auto* const list : {&colliders, &plain.colliders}) {
      VTColliderProxy& one = MakeCollider("c", {place.x, place.y * F(0.05), place.z}, info, i % 3 == 1);
      one.VTTransform()->rotation(LQuaternion::Euler(turn));
      // Static colliders are not updated in a tick, so the turn would not reach their shapes
      // without this.
      one.RefreshShapes();
      list->push_back(&one);
    }
    system.AddCollider(*colliders.back());
  }

  size_t contacts = 0;
  int hits = 0;
  for (int tick = 0; tick < 40; ++tick) {
    for (size_t i = 0; i < colliders.size(); i += 2) {
      // Drawn once for both twins, as separate draws would give them different places.
      const LVector3 step = draws.Point(2);
      const LFloat size = draws.Between(0.3, 3);
      for (VTColliderProxy* const one : {colliders[i], plain.colliders[i]}) {
        VTTransform& pose = *one->VTTransform();
        pose.position(pose.position() + step);
        if (i % 16 == 0) one->radius(size);
      }
    }
    heard.clear();
    system.DoUpdate();
    ASSERT_EQ(heard, plain.Tick()) << "in tick " << tick;
    contacts += heard.size();

    for (int i = 0; i < 100; ++i) {
      const LVector3 from = draws.Point(30);
      // The targets, 1, 4 and on to 298, are static, as rays pass through the others.
      const LVector3 to = colliders[static_cast<size_t>(i * 3 + 1)]->BoundSphere().c + draws.Point(2);
      const LVector3 way = i % 2 == 0 ? to - from : (to - from).normalized();
      // Together with the line above, i % 4 gives each mix: 0 is a full-length way without a
      // limit, 1 a unit way without one, 2 a full-length way with one and 3 a unit way with one.
      const LFloat limit = i % 4 < 2 ? LFloat::zero : draws.Between(0, 40);
      LVector3 p;
      LFloat t;
      int32_t id = -1;
      const bool hit = system.Raycast(from, way, p, t, id, limit, 0);
      ASSERT_EQ(hit ? id : -1, plain.Cast(from, way, limit)) << "ray " << i << " in tick " << tick;
      hits += hit;
    }
  }
  // Equal but empty results would prove nothing. These bounds ask for more than 25 events a tick
  // on average and a hit by more than one ray in eight.
  EXPECT_GT(contacts, 1000u);
  EXPECT_GT(hits, 500);
}

}  // namespace
}  // namespace Lockstep::Collision
