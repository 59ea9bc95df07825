/*
 * Drives the collision world tick by tick and compares the events it raises, and their order, with
 * lists written by hand. Balls write what they hear into a shared list; an update of the world
 * fills it, and Tick hands it out and empties it. Since reports go by mover and id, the order in
 * which a test adds colliders decides what it expects. Other tests cover region queries, rays,
 * walls that reach far from their object, carried colliders, memory use, the text dump and the
 * numbering of a scene.
 */
#include "collision/VTCollisionSystem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "collision/AttackBoxOwner.h"
#include "collision/VTPhysicsManager.h"
#include "engine/Layers.h"
#include "engine/base/Log.h"
#include "tests/collision/AllocationCount.h"
#include "tests/collision/Colliders.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const std::string& NameOf(const VTColliderProxy& collider) {
  return collider.GetSceneObject().GetName();
}

class VTCollisionSystemTest : public testing::Test {
 protected:
  VTCollisionSystemTest() { engine::Registry::Add<VTColliderProxy>(); }

  // A ball of radius 1 that writes down what it hears, as "self:other:type".
  VTColliderProxy& Ball(const std::string& name, double x, bool isStatic = false) {
    VTColliderProxy& ball = MakeCollider(name, V(x, 0, 0), SphereInfo(LFloat::one), isStatic);
    // The type is written as a number: 0 is Enter, 1 is Stay and 2 is Exit.
    ball.OnTriggerEvent.Add([this, &ball](VTColliderProxy& other, ECollisionEvent type) {
      heard.push_back(engine::Format("{0}:{1}:{2}", NameOf(ball), NameOf(other), type));
    });
    system.AddCollider(ball);
    return ball;
  }
  std::vector<std::string> Tick() {
    system.DoUpdate();
    return std::exchange(heard, {});
  }
  static void MoveTo(VTColliderProxy& ball, double x) { ball.VTTransform()->position(V(x, 0, 0)); }

  engine::World world;
  VTCollisionSystem system;
  std::vector<std::string> heard;
};

TEST_F(VTCollisionSystemTest, AContactEntersStaysAndExits) {
  VTColliderProxy& a = Ball("a", 0);
  VTColliderProxy& b = Ball("b", 10);
  VTColliderProxy& wall = Ball("wall", -10, true);
  EXPECT_THAT(Tick(), IsEmpty());
  MoveTo(a, 9);
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0"));
  // Nothing has moved. The stored pair is tested again and stays.
  EXPECT_THAT(Tick(), ElementsAre("a:b:1", "b:a:1"));
  // The one who moves comes first; each of two movers reports the pair.
  MoveTo(b, 9.5);
  // Only b has moved, so the pair {b, a} is new and enters, while the old pair {a, b} stays and is
  // reported after it.
  EXPECT_THAT(Tick(), ElementsAre("b:a:0", "a:b:0", "a:b:1", "b:a:1"));
  MoveTo(a, 9.1);
  MoveTo(b, 9.4);
  EXPECT_THAT(Tick(), ElementsAre("a:b:1", "b:a:1", "b:a:1", "a:b:1"));
  // Scenery is met but hears nothing.
  MoveTo(a, -9);
  // Both orders of the pair were stored, so the parting is reported twice.
  EXPECT_THAT(Tick(), ElementsAre("a:wall:0", "a:b:2", "b:a:2", "b:a:2", "a:b:2"));
  // An inactive object keeps its contacts, a disabled collider ends them, a removed one drops them.
  a.GetSceneObject().SetActive(false);
  EXPECT_THAT(Tick(), ElementsAre("a:wall:1"));
  wall.SetEnabled(false);
  EXPECT_THAT(Tick(), ElementsAre("a:wall:2"));
  EXPECT_THAT(Tick(), IsEmpty());
  a.GetSceneObject().SetActive(true);
  MoveTo(a, 9);
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0"));
  system.RemoveCollider(b);
  EXPECT_THAT(Tick(), IsEmpty());
}

// Four colliders at the same place. `act` is called when "a" starts to touch "b".
class ListenersTest : public VTCollisionSystemTest {
 protected:
  void Meet(const std::function<void()>& act) {
    for (const char* name : {"a", "b", "c", "d"}) balls.push_back(&Ball(name, 0));
    // New colliders count as moved. With only a left as a mover, the tick reports a:b, a:c and a:d
    // in this order.
    for (size_t i = 1; i < balls.size(); ++i) balls[i]->IsMoved(false);
    // Added after the listener that Ball sets, so a:b is written down before act runs.
    balls[0]->OnTriggerEvent.Add([act](VTColliderProxy& other, ECollisionEvent type) {
      if (NameOf(other) == "b" && type == ECollisionEvent::Enter) act();
    });
  }
  std::vector<VTColliderProxy*> balls;
};

TEST_F(ListenersTest, ARemovedColliderLeavesItsPlaceEmpty) {
  Meet([&] { system.RemoveCollider(*balls[2]); });
  // The rest of a's round goes on past the gap, and d keeps its id 3.
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0", "a:d:0", "d:a:0"));
  EXPECT_EQ(system.GetCollider(3), balls[3]);
}

TEST_F(ListenersTest, ARemovedMoverReportsNothingMore) {
  Meet([&] { system.RemoveCollider(*balls[0]); });
  // The event in which a is removed still reaches b, but a's round ends there, and no Exit follows
  // in the next tick.
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0"));
  EXPECT_THAT(Tick(), IsEmpty());
}

TEST_F(ListenersTest, AnAddedColliderComesLast) {
  Meet([&] { Ball("e", 0); });
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0", "a:c:0", "c:a:0", "a:d:0", "d:a:0", "a:e:0", "e:a:0"));
}

TEST_F(ListenersTest, ADestroyedColliderHearsNothing) {
  Meet([&] {
    world.Destroy(balls[1]->GetSceneObject());
    world.DestroyNow(balls[2]->GetSceneObject());
  });
  // b is destroyed between a's call and its own, so b:a is missing, and c is gone before a gets to
  // it.
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "a:d:0", "d:a:0"));
  world.Frame(0.1);
  EXPECT_THAT(Tick(), ElementsAre("a:d:1", "d:a:1"));
  EXPECT_EQ(system.Count(), 2);
}

TEST_F(ListenersTest, ClearEndsTheTick) {
  Meet([&] {
    system.Clear();
    for (VTColliderProxy* ball : balls) system.AddCollider(*ball);
  });
  // The colliders are in the world again, but a's round does not go on to c and d.
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0"));
}

TEST_F(ListenersTest, AnErrorEndsOnlyThatCall) {
  const engine::LogCapture log;
  Meet([] { throw std::runtime_error("broken"); });
  // The throw comes from a listener of a, yet b still hears its side and the round goes on.
  EXPECT_THAT(Tick(), ElementsAre("a:b:0", "b:a:0", "a:c:0", "c:a:0", "a:d:0", "d:a:0"));
  EXPECT_TRUE(log.Contains("VTColliderProxy on [a]: broken"));
}

TEST_F(VTCollisionSystemTest, AnIdBelongsToTheLastWhoGotIt) {
  VTColliderProxy& old = Ball("old", 50);
  system.RemoveCollider(old);
  VTColliderProxy& b = Ball("B", 0);
  Ball("A", 0);
  Ball("C", 0);
  // Before the sort the ids are B 1, A 2 and C 3, after it A 0, B 1 and C 2.
  system.SortColliders({});
  EXPECT_EQ(NameOf(*system.GetCollider(0)), "A");
  EXPECT_EQ(NameOf(*system.GetCollider(2)), "C");
  // Its old id is A's by now.
  system.RemoveCollider(old);
  EXPECT_EQ(system.Count(), 3);
  system.AddCollider(b);
  EXPECT_EQ(b.ID(), 1);
  system.AddCollider(old);
  EXPECT_EQ(old.ID(), 3);
}

TEST_F(VTCollisionSystemTest, FloatingCollidersFindOnlyWalls) {
  engine::Layers::SetNames({"Default", "Float", "Wall"});
  VTColliderProxy& a = Ball("a", 0);
  Ball("wall", 1, true).GetSceneObject().SetLayer(2);
  Ball("b", 1.5);
  // The radii add up to 2, so this ball is out of reach, while the one at 1.5 is within it.
  Ball("far", 3);
  Ball("off", 1).SetEnabled(false);
  const auto near = [&] {
    std::vector<engine::Ref<VTColliderProxy>> found;
    system.QueryRegion(a, found);
    std::string names;
    for (const auto& collider : found) names += NameOf(*collider) + " ";
    return names;
  };
  EXPECT_EQ(near(), "wall b ");
  a.GetSceneObject().SetLayer(1);
  EXPECT_EQ(near(), "wall ");
}

TEST_F(VTCollisionSystemTest, RaysStopAtTheFirstBoxInWorldOrder) {
  const engine::LogCapture log;
  const auto add = [&](const std::string& name, double x, EColType kind, int32_t layer, bool isStatic) {
    VTColliderProxy& box = MakeCollider(name, V(x, 0, 0), BoxInfo(V(2, 2, 2), kind), isStatic);
    box.GetSceneObject().SetLayer(layer);
    system.AddCollider(box);
  };
  // The ids follow the order of adding: far is 4 and near is 5. The boxes are 2 wide, so a ray
  // from the origin meets far at 7 and near at 2. Without a limit far wins, as it is listed first.
  add("moving", 2, EColType::AABB, 4, false);
  add("other layer", 2, EColType::AABB, 5, true);
  add("ball", 2, EColType::Sphere, 4, true);
  add("no shape", 2, EColType::Polygon, 4, true);
  add("far", 8, EColType::AABB, 4, true);
  add("near", 3, EColType::OBB, 4, true);
  LVector3 p;
  LFloat t;
  int32_t id = 0;
  EXPECT_TRUE(system.Raycast(V(0, 0, 0), V(1, 0, 0), p, t, id, LFloat::zero, 4));
  EXPECT_EQ(id, 4);
  EXPECT_EQ(p, V(7, 0, 0));
  // A collider without a shape is logged and passed over, and the search goes on.
  EXPECT_TRUE(log.Contains("Collider is empty name: no shape"));
  EXPECT_TRUE(system.Raycast(V(0, 0, 0), V(1, 0, 0), p, t, id, F(5), 4));
  EXPECT_EQ(id, 5);
  EXPECT_EQ(p, V(2, 0, 0));
  EXPECT_FALSE(system.Raycast(V(0, 0, 0), V(1, 0, 0), p, t, id, F(5), 6));
  EXPECT_EQ(id, -1);
  // Disabled colliders don't stop rays.
  system.GetCollider(5)->SetEnabled(false);
  EXPECT_TRUE(system.Raycast(V(0, 0, 0), V(1, 0, 0), p, t, id, LFloat::zero, 4));
  EXPECT_EQ(id, 4);
  EXPECT_FALSE(system.Raycast(V(0, 0, 0), V(1, 0, 0), p, t, id, F(5), 4));
  system.GetCollider(5)->SetEnabled(true);
  // A point may be cast onto the box before it, past one that is too far.
  p = V(0, 0.5, 0);
  // p is the origin as well as the result. If the hit on the far box at x = 7 were written to p
  // before the limit is checked, the next test would start from there and miss the near box.
  EXPECT_TRUE(system.Raycast(p, V(1, 0, 0), p, t, id, F(5), 4));
  EXPECT_EQ(p, V(2, 0.5, 0));
}

// The objects of long walls may stand at one end.
TEST_F(VTCollisionSystemTest, AColliderReachesToTheFarEndOfItsShape) {
  VTColliderProxy& ball = Ball("ball", 19);
  const auto isMet = [&](const char* name, double place, double center, double scale, double turn) {
    // Half the length is 5. With the centre 5 to one side, the long wall spans 10 to 20, the
    // scaled one 0 to 20, the turned one 18 to 28 and the last 0 to 10, while the ball reaches
    // from 18 to 20.
    ColliderInfo info = BoxInfo(V(10, 2, 2));
    info.center = V(center, 0, 0);
    VTColliderProxy& wall = MakeCollider(name, V(place, 0, 0), info, true);
    wall.VTTransform()->globalScale(V(scale, 1, 1));
    wall.VTTransform()->rotation(Math::LQuaternion::Euler(V(0, turn, 0)));
    wall.RefreshShapes();
    system.AddCollider(wall);
    // Moving away and back makes the ball a mover in both updates, and the events of the two are
    // gathered together.
    MoveTo(ball, 19.5);
    system.DoUpdate();
    MoveTo(ball, 19);
    const auto heard = Tick();
    system.RemoveCollider(wall);
    return !heard.empty();
  };
  EXPECT_TRUE(isMet("long wall", 10, 5, 1, 0));
  EXPECT_TRUE(isMet("scaled wall", 0, 5, 2, 0));
  EXPECT_TRUE(isMet("turned wall", 28, 5, 1, 180));
  EXPECT_FALSE(isMet("wall beside", 0, 5, 1, 0));
}

// Parents are followed wherever they take a collider.
TEST_F(VTCollisionSystemTest, CarriedCollidersMoveWithTheirParent) {
  VTColliderProxy& owner = Ball("owner", 0);
  VTColliderProxy& box = MakeCollider("box", V(3, 0, 0), SphereInfo(LFloat::one), false, owner.VTTransform());
  system.AddCollider(box);
  Ball("target", 13);
  EXPECT_THAT(Tick(), IsEmpty());
  MoveTo(owner, 10);
  // Only the owner was moved, by 10, which carries the box from 3 to 13. The box has no listener,
  // so just the target's side is written down.
  EXPECT_THAT(Tick(), ElementsAre("target:box:0"));
  owner.VTTransform()->rotation(LQuaternion::AngleAxis(LFloat::f180, LVector3::up));
  // The half turn swings the box to 10 - 3 = 7, away from the target.
  EXPECT_THAT(Tick(), ElementsAre("target:box:2"));
}

TEST_F(VTCollisionSystemTest, ASteadyTickTakesNoMemory) {
  Draws draws(3);
  std::vector<VTTransform*> walkers;
  for (int i = 0; i < 600; ++i) {
    VTColliderProxy& collider = MakeCollider("c", draws.Point(25), DrawInfo(draws), i % 3 == 0);
    system.AddCollider(collider);
    if (i % 3 == 1) walkers.push_back(collider.VTTransform());
  }
  int64_t contacts = 0;
  system.funcGlobalOnTriggerEvent = [&](VTColliderProxy&, VTColliderProxy&, ECollisionEvent) { ++contacts; };
  const auto walk = [&] {
    // Two steps forth and two back bring the walkers to where they began, so each walk repeats the
    // same places, and the first two have already made the room that the measured one needs.
    for (const int32_t way : {1, 1, -1, -1}) {
      for (VTTransform* pose : walkers) pose->position(pose->position() + V(way, 0, way));
      system.DoUpdate();
    }
  };
  walk();
  walk();
  contacts = 0;
  const uint64_t before = CountAllocations();
  walk();
  EXPECT_EQ(CountAllocations(), before);
  EXPECT_GT(contacts, 100);
}

// Gives the dump an attack state to print, which appears there as [hero:AttackState:slash].
class Box : public engine::Component, public AttackBoxOwner {
 public:
  static void Describe(engine::TypeBuilder<Box>& type) {
    type.Name("Test.Box").Base<Component>().Base<AttackBoxOwner>();
  }
  std::optional<State> GetOwnerState() const override { return State{"hero", "AttackState", "slash"}; }
};

TEST_F(VTCollisionSystemTest, DumpsCollidersMoversAndPairs) {
  engine::Registry::Add<Box>();
  VTColliderProxy& hero = Ball("hero", 1);
  VTColliderProxy& box =
      MakeCollider("box", V(0, 0, 0.5), SphereInfo(LFloat::one), false, hero.VTTransform());
  box.GetSceneObject().AddComponent<Box>();
  system.AddCollider(box);
  // Without its flag, hero does not show up under checkMove, and the one pair is {1, 0}.
  hero.IsMoved(false);
  VTColliderProxy& gone = Ball("gone", 50);
  Tick();
  world.Destroy(gone.GetSceneObject());
  std::string dump;
  system.DumpBuffer(dump);
  const std::string pose = "[x:10000 lx:10000 z:0 lz:0] [rx:0 ry:0 rz:0 lrx:0 lry:0 lrz:0] ";
  // Positions are raw, 10000 to one. A pair is printed as one number with aID in the upper 32 bits
  // and bID in the lower: 1 and 0 give 4294967296. The destroyed collider is left out but still
  // counts in maxID.
  EXPECT_EQ(dump, "vtProxyList: maxID:3 0:0:hero] " + pose +
                      "[hero:AttackState:slash,1:1:box] [x:10000 lx:0 z:5000 lz:5000] "
                      "[rx:0 ry:0 rz:0 lrx:0 lry:0 lrz:0] parent:hero " +
                      pose +
                      "\ncheckMove: [1:box] "
                      "\ncurPairs: 4294967296 aID:1 aname:box bID:0 bname:hero "
                      "\nprePairs: ");
}

TEST(VTPhysicsManagerTest, NumbersASceneByName) {
  engine::World world;
  engine::Registry::Add<VTColliderProxy>();
  collision::VTPhysicsManager& manager = collision::VTPhysicsManager::New();
  EXPECT_EQ(&collision::VTPhysicsManager::New(), collision::VTPhysicsManager::instance);
  manager.Clear();
  for (const char* name : {"tree 10", "Wall", "tree 2", "bush", "_root", "wall"}) {
    MakeCollider(name, V(0, 0, 0), SphereInfo(LFloat::one));
  }
  MakeCollider("hidden", V(0, 0, 0), SphereInfo(LFloat::one)).GetSceneObject().SetActive(false);
  manager.Init();
  manager.SortColliders();
  std::vector<std::string> names;
  for (int32_t id = 0; id < manager.collisionSystem.Count(); ++id) {
    names.push_back(NameOf(*manager.collisionSystem.GetCollider(id)));
  }
  // Names that differ only in case stand together, lower case first. Digits compare one by one, so
  // tree 10 comes before tree 2. The inactive object gets no number.
  EXPECT_THAT(names, ElementsAre("_root", "bush", "tree 10", "tree 2", "wall", "Wall"));
  manager.Clear();
}

}  // namespace
}  // namespace Lockstep::Collision
