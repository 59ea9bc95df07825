/*
 * Runs the collision world pass by pass and checks which contacts it reports, what its queries
 * find, and how it copes with proxies that come and go. Listeners write into `heard`, and Pass
 * empties it, updates the world once and returns what was noted, so an expectation covers a single
 * pass. The later tests go through scene components that build or show colliders, and end with a
 * body that falls, lands and sleeps. The gravity and friction of that body are static and so are
 * shared between tests.
 */
#include "collision/2d/CollisionSystem.h"

#include <gmock/gmock.h>

#include "collision/2d/CRigidbody.h"
#include "collision/2d/ColliderDataMono.h"
#include "collision/2d/ColliderProxyMono.h"
#include "collision/2d/TestQuadTree.h"
#include "collision/2d/TestRigidbody.h"
#include "collision/2d/VTCreateCollider2D.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "tests/collision/2d/Values2D.h"
#include "tests/collision/AllocationCount.h"

namespace Lockstep::Collision2D {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class CollisionSystemTest : public testing::Test {
 protected:
  // One entry for each layer, with the layers it is tested against. Layers 0 and 1 look for
  // nothing, so movers go on layer 2 and their targets on 0 or 1.
  CollisionSystemTest() { world.DoStart({{}, {}, {0, 1, 2}}); }

  // Notes what it hears under its name.
  std::shared_ptr<ColliderProxy> Add(const std::string& name, LVector2 place, int32_t layer,
                                     bool isStatic = false) {
    auto proxy = MakeCircle(1, place, layer, isStatic);
    // Takes the name by value, because callers pass temporaries and the listener lives as long as
    // the proxy.
    proxy->OnTriggerEvent.Add([this, name](ColliderProxy&, ECollisionEvent type) {
      heard.push_back(name + (type == ECollisionEvent::Enter  ? " enter"
                              : type == ECollisionEvent::Stay ? " stay"
                                                              : " exit"));
    });
    world.AddCollider(proxy);
    return proxy;
  }
  std::vector<std::string> Pass() {
    // Needed even though the last pass moved the list out, since a moved-from vector may hold
    // anything.
    heard.clear();
    world.DoUpdate();
    return std::move(heard);
  }

  LogLines log;
  CollisionSystem world;
  std::vector<std::string> heard;
};

TEST_F(CollisionSystemTest, AMoverEntersStaysAndLeaves) {
  Add("wall", P(0, 0), 0, true);
  // It overlaps the mover, and layer 2 lists itself, yet two proxies of one layer are expected to
  // have no contact.
  Add("same layer", P(0, 1), 2, true);
  const auto mover = Add("mover", P(1, 0), 2);
  int32_t all = 0;
  world.funcGlobalOnTriggerEvent = [&](ColliderProxy& a, ColliderProxy&, ECollisionEvent) {
    // The mover comes first in the global callback. The static wall, which overlaps too, hears
    // nothing of its own.
    EXPECT_EQ(&a, mover.get());
    ++all;
  };
  EXPECT_THAT(Pass(), ElementsAre("mover enter"));
  EXPECT_THAT(Pass(), ElementsAre("mover stay"));
  mover->pos(P(1.5, 0));
  EXPECT_THAT(Pass(), ElementsAre("mover stay"));
  // Written straight into the transform instead of through pos(), and the next pass must notice it
  // all the same.
  mover->Transform2D->pos = P(5, 0);
  EXPECT_THAT(Pass(), ElementsAre("mover exit"));
  EXPECT_THAT(Pass(), IsEmpty());
  // Enter, stay, stay and exit: the global callback hears the same four events as the mover's own
  // listener.
  EXPECT_EQ(all, 4);
}

TEST_F(CollisionSystemTest, ContactsWithTheRemovedEndSilently) {
  auto wall = Add("wall", P(0, 0), 0, true);
  Add("mover", P(1, 0), 2);
  Pass();
  world.RemoveCollider(*wall);
  // Gives up the test's own reference too, so the contact left from the last pass must end without
  // touching the wall.
  wall = nullptr;
  EXPECT_THAT(Pass(), IsEmpty());
}

// Each listener removes the one it meets, which nobody else holds.
TEST_F(CollisionSystemTest, ListenersMayRemoveAndThrow) {
  Add("first", P(0, 0), 1, true);
  Add("second", P(0.5, 0), 1, true);
  const auto mover = Add("mover", P(1, 0), 2);
  mover->OnTriggerEvent.Add([&](ColliderProxy& other, ECollisionEvent) {
    world.RemoveCollider(other);
    // Runs inside a pass, right after a removal, and must already miss the removed proxy. It notes
    // "left" once for the first meeting and not at all for the second.
    world.QueryRegion(1, P(0, 0), F(9), [&](ColliderProxy&) { heard.push_back("left"); });
    // With layer 1 empty the mover removes itself while its own listener is still running.
    if (world.GetBoundTree(1)->Count() == 0) world.RemoveCollider(*mover);
    // The exception must not end the pass, or the second "mover enter" would be missing.
    throw std::runtime_error("logged");
  });
  EXPECT_THAT(Pass(), ElementsAre("mover enter", "left", "mover enter"));
  EXPECT_THAT(Pass(), IsEmpty());
  EXPECT_FALSE(mover->IsInWorld());
}

TEST_F(CollisionSystemTest, ProxiesOutliveTheirWorld) {
  const auto proxy = MakeCircle(1, P(0, 0));
  {
    CollisionSystem other;
    other.DoStart({{}});
    other.AddCollider(proxy);
    world.AddCollider(proxy);  // refused
    // A proxy belongs to one world at a time, so this world doesn't know it while the other one
    // has it.
    EXPECT_EQ(world.GetCollider(proxy->Id), nullptr);
  }
  // The other world is gone and has let go of the proxy, so now it is accepted.
  world.AddCollider(proxy);
  EXPECT_EQ(world.GetCollider(proxy->Id), proxy.get());
  EXPECT_EQ(world.GetBoundTree(0)->Count(), 1);
  // The world has layers 0 to 2; a number outside that range gives null.
  EXPECT_EQ(world.GetBoundTree(3), nullptr);
  EXPECT_EQ(world.GetBoundTree(-1), nullptr);
}

TEST_F(CollisionSystemTest, SlowTurnsAddUp) {
  const auto proxy = MakeCircle(1, P(0, 0));
  proxy->IsMoved = false;
  proxy->Transform2D->deg = F(0.01);
  proxy->DoUpdate();
  EXPECT_FALSE(proxy->IsMoved);
  // A step of just 0.0001 since the last update. It counts because turns are measured from the
  // last heading that was taken as a move, so small ones add up until they pass 0.01.
  proxy->Transform2D->deg = F(0.0101);
  proxy->DoUpdate();
  EXPECT_TRUE(proxy->IsMoved);
}

TEST_F(CollisionSystemTest, RegionsTestTheShapeAndRaysTheBounds) {
  const auto circle = Add("circle", P(0, 0), 1);
  const auto touching = [&](auto... region) {
    int32_t count = 0;
    world.QueryRegion(1, region..., [&](ColliderProxy&) { ++count; });
    return count;
  };
  EXPECT_EQ(touching(P(1.8, 1.8), F(1)), 0);  // the bounds overlap
  // The centres are about 2.55 apart. Radii of 1 and 1 fall short of that, while 1 and 1.6 make
  // 2.6 and touch.
  EXPECT_EQ(touching(P(1.8, 1.8), F(1.6)), 1);
  // A long box, lying and standing.
  EXPECT_EQ(touching(P(3, 0), P(0.5, 3), P(1, 0)), 1);
  // The sizes are half extents. Lying along x the box runs from 0 to 6 and meets the circle;
  // standing, it begins at 2.5 and misses it.
  EXPECT_EQ(touching(P(3, 0), P(0.5, 3), P(0, 1)), 0);
  LFloat t;
  int32_t id = 0;
  EXPECT_TRUE(world.Raycast(1, {P(-5, 0.9), P(1, 0)}, t, id));
  // The ray meets the left side of the bounds at x = -1, so t is 4. The circle itself would be met
  // later at this height, at about 4.56.
  EXPECT_EQ(t, F(4));
  EXPECT_EQ(id, circle->Id);
  EXPECT_FALSE(world.Raycast(0, {P(-5, 0.9), P(1, 0)}, t, id));
  // A miss leaves the greatest value in t, so callers have to look at the return value first.
  EXPECT_EQ(t, LFloat::MaxValue);
}

TEST_F(CollisionSystemTest, ASteadyPassAsksForNoMemory) {
  std::vector<std::shared_ptr<ColliderProxy>> movers;
  for (int32_t i = 0; i < 40; ++i) {
    world.AddCollider(MakeCircle(1, P(i - 20, 0.3), i % 2, true));
    movers.push_back(MakeCircle(1, P(i - 20, 0), 2));
    world.AddCollider(movers.back());
  }
  const auto tick = [&](double step) {
    for (const auto& mover : movers) mover->pos(mover->pos() + P(step, 0));
    world.DoUpdate();
  };
  // Lets the containers reach their full size before allocations are counted. The steps cancel out
  // in pairs, so the movers stay near their places and meet the same neighbours throughout.
  for (int32_t i = 0; i < 4; ++i) tick(i % 2 ? 0.01 : -0.01);
  const uint64_t before = Collision::CountAllocations();
  for (int32_t i = 0; i < 10; ++i) tick(i % 2 ? 0.01 : -0.01);
  EXPECT_EQ(Collision::CountAllocations(), before);
}

// ---- Scene objects

class SceneColliderTest : public testing::Test {
 protected:
  engine::World scene;
};

TEST_F(SceneColliderTest, ADebugColliderColoursOnlyItsOwnObject) {
  engine::Registry::Add<ColliderProxyMono>();
  engine::Registry::Add<engine::SkinnedMeshRenderer>();
  const auto skin = engine::Material::Make(nullptr);
  skin->name = "skin";
  engine::SceneObject& object = scene.CreateObject("goblin");
  auto& mono = object.AddComponent<ColliderProxyMono>();
  auto& body = scene.CreateObject("body", &object.GetTransform()).AddComponent<engine::SkinnedMeshRenderer>();
  body.SetMaterial(skin.get());
  scene.Frame(0.1);
  // The renderer has its own copy of the material by now, so colouring this goblin can't reach
  // others that share `skin`.
  EXPECT_EQ(body.GetSharedMaterial()->name, "skin (Instance)");

  mono.proxy = MakeCircle(1, P(0, 0), 0);
  mono.IsDebug = true;
  const engine::LogCapture log;
  for (const auto event : {ECollisionEvent::Enter, ECollisionEvent::Stay, ECollisionEvent::Exit})
    mono.OnTriggerEvent(*mono.proxy, event);
  // Enter and Exit write a line each; Stay writes none, as it would come with each pass of a
  // lasting contact.
  ASSERT_EQ(log.Lines().size(), 2u);
  EXPECT_EQ(log.Lines()[1].text, "Exit");
  EXPECT_TRUE(mono.hasCollided);
  scene.Frame(0.1);
  // The mark lasts until the next frame, so a contact has to be reported again to keep it.
  EXPECT_FALSE(mono.hasCollided);
}

TEST_F(SceneColliderTest, RoomsMakeCollidersFromStoredData) {
  engine::Registry::Add<collision::VTCreateCollider2D>();
  engine::SceneObject& object = scene.CreateObject("gate");
  object.GetTransform().SetPosition({10, 3, 20});
  object.GetTransform().SetEulerAngles({0, 90, 0});
  auto& builder = object.AddComponent<collision::VTCreateCollider2D>();

  const LogLines log;
  // Without stored data the builder logs the object's name and makes no proxy.
  builder.DoInit();
  EXPECT_EQ(builder.colliderProxy, nullptr);
  EXPECT_THAT(log.lines, testing::Each("gate Miss ColliderDataMono "));

  ColliderData data;
  data.radius = F(0.5);
  data.isStatic = true;
  object.AddComponent<ColliderDataMono>().colliderData = data;
  builder.DoInit();
  // The scene's x and z become the plane, y is kept as the height, and the turn about y becomes
  // the heading.
  EXPECT_EQ(builder.transform2D.Pos3(), Collision::V(10, 3, 20));
  EXPECT_EQ(builder.transform2D.deg, F(90));
  const ColliderProxy& proxy = *builder.colliderProxy;
  // A circle of radius 0.5 around (10, 20) starts at (9.5, 19.5) and is 1 wide.
  EXPECT_EQ(proxy.GetBounds(), LRect(F(9.5), F(19.5), F(1), F(1)));
  EXPECT_EQ(proxy.LayerType, 1);
  EXPECT_TRUE(proxy.IsStatic);

  // A radius of zero selects a box instead of a circle, and the cast to COBB below depends on
  // that.
  data.radius = F(0);
  data.size = P(2, 4);
  data.deg = F(30);
  object.GetComponent<ColliderDataMono>()->colliderData = data;
  const auto prefab = CollisionSystem::CreateColliderPrefab(object);
  const auto& box = static_cast<const COBB&>(prefab->collider());
  // The stored size is the full one and the box keeps half extents, so (2, 4) becomes (1, 2).
  EXPECT_EQ(box.size, P(1, 2));
  EXPECT_EQ(box.deg, F(30));
}

TEST_F(SceneColliderTest, TheDemonstrationFillsItsWorld) {
  engine::Registry::Add<collision::TestQuadTree>();
  auto& demo = scene.CreateObject("demo").AddComponent<collision::TestQuadTree>();
  int32_t contacts = 0;
  demo.collisionSystem.funcGlobalOnTriggerEvent = [&](ColliderProxy& a, ColliderProxy&, ECollisionEvent) {
    EXPECT_EQ(a.LayerType, 2);
    ++contacts;
  };
  // Has to be set before the first frame. 0.4 of 1000 gives 400 each for layers 1 and 2, and the
  // remaining 200 go to layer 0.
  demo.percent = 0.4f;
  demo.count = 1000;
  scene.Frame(0.1);
  scene.Frame(0.1);
  EXPECT_EQ(demo.collisionSystem.GetBoundTree(0)->Count(), 200);
  EXPECT_EQ(demo.collisionSystem.GetBoundTree(1)->Count(), 400);
  EXPECT_EQ(demo.collisionSystem.GetBoundTree(2)->Count(), 400);
  EXPECT_GT(contacts, 0);
  ASSERT_EQ(demo.GetTransform().GetChildCount(), 1000u);
  const auto shown = demo.GetSceneObject().GetComponentsInChildren<engine::MeshRenderer>();
  ASSERT_EQ(shown.size(), 1000u);
  const engine::Mesh& mesh = *shown.front()->sharedMesh;
  EXPECT_NEAR(mesh.bounds.size.x, 1, 0.02f);  // a round one has corners
  // Every face looks outwards.
  const engine::MeshData& data = mesh.GetData();
  const std::vector<uint32_t>& corners = data.triangles.at(0);
  for (size_t i = 0; i < corners.size(); i += 3) {
    const engine::Vector3 a = data.vertices[corners[i]], b = data.vertices[corners[i + 1]],
                          c = data.vertices[corners[i + 2]];
    // The cross product is the normal of the triangle, and a + b + c points from the mesh's centre
    // towards it. A positive product means that the face looks away from the centre.
    EXPECT_GT((b - a).Cross(c - a).Dot(a + b + c), 0) << i;
  }
}

TEST_F(SceneColliderTest, ABodyCarriesItsObject) {
  engine::Registry::Add<collision::TestRigidbody>();
  auto& test = scene.CreateObject("stone").AddComponent<collision::TestRigidbody>();
  test.GetTransform().SetPosition({0, 1, 0});
  test.G = F(5);
  scene.Frame(0.1);
  // Speed changes before position: 5 * 0.1 gives a speed of -0.5, and 0.1 of that takes the body
  // from 1 to 0.95.
  EXPECT_EQ(test.GetTransform().GetPosition(), engine::Vector3(0, 0.95f, 0));
  // The component has written its own values into these statics. They are put back because the
  // next test counts on a gravity of 10.
  Logic::CRigidbody::G = F(10);
  Logic::CRigidbody::FloorFriction = F(20);
}

TEST(CRigidbodyTest, FallsLandsAndSleeps) {
  Logic::CRigidbody body(std::make_shared<CTransform2D>());
  const auto height = [&] {
    body.DoUpdate(F(0.1));
    return body.transform2D->y;
  };
  body.transform2D->y = F(1);
  body.DoStart();
  EXPECT_EQ(height(), F(0.9));
  EXPECT_EQ(body.Speed.y, F(-1));
  body.transform2D->y = F(0.05);
  // Drops the speed of -1 from the first step. Otherwise the next step would reach -2 and end at
  // -0.15.
  body.ResetSpeed();
  // The body may end a step below the floor; the following step sets it to 0 and puts it to sleep.
  EXPECT_EQ(height(), F(-0.05));
  EXPECT_EQ(height(), F(0));
  EXPECT_TRUE(body.isSleep);
  // Wakes the body. It slides 1 * 0.1 along x, and then the floor friction, 20 * 0.1 = 2, is more
  // than its speed of 1, so it sleeps again in the same step.
  body.AddImpulse(Collision::V(1, 0, 0));
  EXPECT_EQ(height(), F(0));
  EXPECT_EQ(body.transform2D->pos, P(0.1, 0));
  EXPECT_TRUE(body.isSleep);
}

}  // namespace
}  // namespace Lockstep::Collision2D
