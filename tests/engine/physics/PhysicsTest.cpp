/*
 * Checks the physics through its public calls in a small world: ray queries, trigger events, rigid
 * bodies, walking characters and mouse clicks. Objects are placed first, then either queried
 * directly or moved on by frames that last one fixed step. Queries must reflect changes to
 * transforms and components at once, while bodies and trigger events advance only with the steps.
 * Expected numbers follow from the sizes and positions given in each test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/Camera.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Sight final : public Component, public TriggerListener {
 public:
  static void Describe(TypeBuilder<Sight>& type) {
    type.Name("Test.Sight").Base<Component>().Base<TriggerListener>();
  }
  void OnTriggerEnter(EngineCollider& other) override { Note("enter ", other); }
  void OnTriggerStay(EngineCollider&) override { ++stays; }
  void OnTriggerExit(EngineCollider& other) override { Note("exit ", other); }
  // Stores the name as text, so the record stays readable after the other object is destroyed.
  void Note(const char* what, const EngineCollider& other) {
    seen.push_back(what + other.GetSceneObject().GetName());
  }
  std::vector<std::string> seen;
  int stays = 0;
};

class Bell final : public Component, public ClickListener {
 public:
  static void Describe(TypeBuilder<Bell>& type) {
    type.Name("Test.Bell").Base<Component>().Base<ClickListener>();
  }
  void OnMouseClick() override { ++rings; }
  int rings = 0;
};

class PhysicsTest : public testing::Test {
 protected:
  PhysicsTest() {
    RegisterSceneTypes();
    Registry::Add<PhysicsStep>();
    Registry::Add<Sight>();
    Registry::Add<Bell>();
    // The stepping is itself a component, so the world needs an object that carries it before
    // frames can move bodies.
    world.CreateObject("Physics").AddComponent<PhysicsStep>();
  }
  template <class T>
  T& Make(const char* name, Vector3 position) {
    SceneObject& object = world.CreateObject(name);
    object.GetTransform().SetPosition(position);
    return object.AddComponent<T>();
  }
  // Frames as long as the fixed step make one frame count as one physics step.
  void Steps(int count) {
    for (int i = 0; i < count; ++i) world.Frame(world.GetTime().fixedDelta);
  }
  static std::vector<std::string> Names(const std::vector<RaycastHit>& hits) {
    std::vector<std::string> names;
    for (const RaycastHit& hit : hits) names.push_back(hit.collider->GetSceneObject().GetName());
    return names;
  }
  World world;
};

TEST_F(PhysicsTest, RaysMeetEveryShapeOnTheirLayers) {
  Make<BoxCollider>("box", {0, 0, 5}).size = {1, 1, 2};
  Make<SphereCollider>("sphere", {0, 0, 10}).radius = 1;
  auto& capsule = Make<CapsuleCollider>("capsule", {0, -2, 15});
  capsule.height = 6;
  capsule.isTrigger = true;
  Mesh wall;
  wall.SetData({.vertices = {{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}}, .triangles = {{0, 1, 2}}});
  auto& mesh = Make<MeshCollider>("mesh", {0, 0, 20});
  mesh.sharedMesh = &wall;
  mesh.GetSceneObject().SetLayer(3);
  // The direction has length 2, yet distances are expected in world units: the box spans z 4 to 6
  // and gives 4, not 2. The capsule is centred at y -2 but reaches up to y 1, so the ray at y 0
  // meets it, and being a trigger doesn't hide it.
  const Ray ray{{0, 0, 0}, {0, 0, 2}};
  const auto hits = Physics::RaycastAll(ray);
  EXPECT_THAT(Names(hits), ElementsAre("box", "sphere", "capsule", "mesh"));
  EXPECT_NEAR(hits[0].distance, 4, 1e-3);
  EXPECT_NEAR(hits[1].point.z, 9, 1e-3);
  EXPECT_LT(hits[1].normal.z, -0.99f);
  EXPECT_NEAR(hits[3].distance, 20, 1e-3);
  // The limit of 9.5 counts to the surface: the sphere begins at 9, though its centre lies at 10.
  EXPECT_THAT(Names(Physics::RaycastAll(ray, 9.5f)), ElementsAre("box", "sphere"));
  EXPECT_THAT(Names(Physics::RaycastAll(ray, 100, {LayerMask::Bit(3)})), ElementsAre("mesh"));
  EXPECT_TRUE(Physics::Raycast(capsule, ray));

  capsule.SetEnabled(false);
  mesh.GetTransform().SetPosition({0, 0, -5});
  // The box is now 2 * 3 = 6 long and spans z 2 to 8. No frame runs in between, so the query
  // itself has to notice the new scale.
  hits[0].collider->GetTransform().SetLocalScale({1, 1, 3});
  EXPECT_NEAR(Physics::Raycast(ray)->distance, 2, 1e-3) << "scaled since the last question";
  EXPECT_THAT(Names(Physics::RaycastAll(ray)), ElementsAre("box", "sphere"));
}

// A ramp: a board that is turned by 45 degrees within a parent that is stretched to the sides.
TEST_F(PhysicsTest, ShapesBelowAnUnevenlyScaledParentLieWhereTheyAreDrawn) {
  SceneObject& parent = world.CreateObject("parent");
  parent.GetTransform().SetLocalScale({4, 1, 1});
  SceneObject& board = world.CreateObject("board", &parent.GetTransform());
  board.GetTransform().SetLocalRotation(Quaternion::Euler({0, 0, 45}));
  auto& box = board.AddComponent<BoxCollider>();
  // Box and mesh both cover local x -1 to 3. Turned by 45 degrees, local (2, 0, 0) becomes about
  // (1.41, 1.41), and the parent stretches it to (5.66, 1.41). The slope is therefore 1 in 4, a
  // shear that no rotation and scale of the board alone can express.
  box.center = {1, 0, 0};
  box.size = {4, 0.02f, 1};
  Mesh plane;
  plane.SetData(
      {.vertices = {{-1, 0, -1}, {-1, 0, 1}, {3, 0, -1}, {3, 0, 1}}, .triangles = {{0, 1, 2, 2, 1, 3}}});

  const auto heightAt = [&](float x) { return 10 - Physics::Raycast({{x, 10, 0}, {0, -1, 0}})->distance; };
  const Vector3 drawn = board.GetTransform().GetLocalToWorld().Point({2, 0, 0});
  EXPECT_NEAR(heightAt(drawn.x), drawn.y, 0.1);
  EXPECT_NEAR(heightAt(-drawn.x / 4), -drawn.y / 4, 0.1);
  // Without this the box would still answer the rays meant for the mesh.
  world.DestroyNow(box);
  board.AddComponent<MeshCollider>().sharedMesh = &plane;
  EXPECT_NEAR(heightAt(drawn.x), drawn.y, 0.01);
}

TEST_F(PhysicsTest, DragSlowsBodiesWithoutStoppingThem) {
  auto& body = Make<Rigidbody>("body", {});
  body.GetSceneObject().AddComponent<SphereCollider>();
  body.useGravity = false;
  body.drag = 1;
  body.velocity = {1, 0, 0};
  // With a fixed step of 0.02 seconds this is one second. Multiplying the speed by 0.98 in each
  // step would give 0.364 instead of 0.368, which is outside the tolerance.
  Steps(50);
  EXPECT_NEAR(body.velocity.x, std::exp(-1.0f), 1e-3);
}

TEST_F(PhysicsTest, WhatWasDestroyedInThisFrameIsThereNoMore) {
  const Ray ray{{0, 0, 0}, {0, 0, 1}};
  auto& old = Make<BoxCollider>("old", {0, 0, 5});
  Make<BoxCollider>("wall", {0, 0, 9});
  Steps(1);
  // Destroy leaves the removal for later, but queries must skip the object right away, whether it
  // has been through a step, like "old", or not, like "new".
  world.Destroy(old.GetSceneObject());
  world.Destroy(Make<BoxCollider>("new", {0, 0, 7}).GetSceneObject());
  EXPECT_THAT(Names(Physics::RaycastAll(ray)), ElementsAre("wall"));
}

TEST_F(PhysicsTest, TriggersTellWhoComesAndGoes) {
  auto& area = Make<SphereCollider>("area", {});
  area.radius = 3;
  area.isTrigger = true;
  auto& sight = area.GetSceneObject().AddComponent<Sight>();
  auto& guest = Make<BoxCollider>("guest", {10, 0, 0});
  Steps(1);
  guest.GetTransform().SetPosition({2, 0, 0});
  Steps(2);
  EXPECT_THAT(sight.seen, IsEmpty()) << "nobody has a body";
  // One body on either side is enough for events, and a kinematic one counts. Of the three steps
  // the first reports the entry and the other two are stays.
  area.GetSceneObject().AddComponent<Rigidbody>().isKinematic = true;
  Steps(3);
  EXPECT_THAT(sight.seen, ElementsAre("enter guest"));
  EXPECT_EQ(sight.stays, 2);
  guest.GetTransform().SetPosition({10, 0, 0});
  Steps(2);
  EXPECT_THAT(sight.seen, ElementsAre("enter guest", "exit guest"));
  guest.GetTransform().SetPosition({2, 0, 0});
  Steps(1);
  // The third entry in the list is the second "enter guest"; no exit follows it.
  world.DestroyNow(guest.GetSceneObject());
  Steps(2);
  EXPECT_EQ(sight.seen.size(), 3u) << "who is gone cannot be named";
}

TEST_F(PhysicsTest, BodiesFallOntoTheGround) {
  Make<BoxCollider>("ground", {0, -0.5f, 0}).size = {20, 1, 20};
  auto& ball = Make<SphereCollider>("ball", {0, 3, 0});
  auto& body = ball.GetSceneObject().AddComponent<Rigidbody>();
  Steps(5);
  EXPECT_LT(body.velocity.y, -0.5f);
  Steps(200);
  // The ground's top lies at y 0, so the ball rests with its centre one radius above it.
  EXPECT_NEAR(ball.GetTransform().GetPosition().y, 0.5f, 0.05f);
  EXPECT_THAT(Names(Physics::RaycastAll({{0, 5, 0}, {0, -1, 0}})), ElementsAre("ball", "ground"));
  body.velocity = {3, 0, 0};
  Steps(10);
  EXPECT_GT(ball.GetTransform().GetPosition().x, 0.3f);
  body.isKinematic = true;
  ball.GetTransform().SetPosition({0, 7, 0});
  Steps(10);
  // Compared exactly, since neither gravity nor the speed left from before may move a kinematic
  // body.
  EXPECT_EQ(ball.GetTransform().GetPosition().y, 7);
}

TEST_F(PhysicsTest, WalkersSlideStepAndLand) {
  Make<BoxCollider>("ground", {0, -0.5f, 0}).size = {40, 1, 40};
  Make<BoxCollider>("wall", {5, 2, 0}).size = {1, 4, 40};
  Make<BoxCollider>("step", {0, 0.1f, 5}).size = {4, 0.2f, 2};
  auto& walker = Make<CharacterController>("walker", {0, 3, 0});
  Transform& at = walker.GetTransform();
  EXPECT_EQ(walker.Move({0, -0.5f, 0}), CharacterController::kNone);
  // The walker's centre rests 1 above the ground, so a fall of 5 from 2.5 is cut short at y 1.
  EXPECT_EQ(walker.Move({0, -5, 0}), CharacterController::kBelow);
  EXPECT_NEAR(at.GetPosition().y, 1, 0.05f);
  EXPECT_TRUE(walker.IsGrounded());
  // The result is a set of flags, so the side is tested by its bit; others may be set as well.
  EXPECT_TRUE(walker.Move({10, 0, 1}) & CharacterController::kSides);
  EXPECT_NEAR(at.GetPosition().x, 4, 0.06f);
  EXPECT_NEAR(at.GetPosition().z, 1, 0.05f) << "along the wall";
  at.SetPosition({0, at.GetPosition().y, 2});
  walker.Move({0, -0.1f, 0});
  // The 30 moves add up to 3 along z, from 2 to about 5, and the step begins at z 4. The small
  // downward part keeps the walker on the ground.
  for (int i = 0; i < 30; ++i) walker.Move({0, -0.05f, 0.1f});
  EXPECT_GT(at.GetPosition().z, 4.5f);
  EXPECT_NEAR(at.GetPosition().y, 1.2f, 0.05f) << "on the step";
  at.SetPosition({0, 4, -5});
  walker.Move({0, 0, 0});
  // Even with no speed given, SimpleMove lets the walker fall, and it returns true on landing. The
  // bound of 200 keeps a walker that never lands from hanging the test.
  for (int i = 0; i < 200 && !walker.SimpleMove({0, 0, 0}); ++i) world.Frame(0.02);
  EXPECT_NEAR(at.GetPosition().y, 1, 0.05f);
}

TEST_F(PhysicsTest, AClickReachesWhatIsSeenThere) {
  Screen screen;
  Input input;
  const ServiceStandIn<Screen> replaceScreen(screen);
  const ServiceStandIn<Input> replaceInput(input);
  auto& camera = Make<Camera>("camera", {0, 0, -10});
  auto& bell = Make<SphereCollider>("bell", {0, 0, 0}).GetSceneObject().AddComponent<Bell>();
  // A click takes two frames, pressed and released, and the input must be reported before
  // BeginFrame and the world's frame. The result is the total of rings so far, so an unchanged
  // number means a miss.
  const auto click = [&](Vector2 pixel) {
    for (const bool down : {true, false}) {
      input.ReportMouse(pixel);
      input.ReportButton(0, down);
      input.BeginFrame();
      world.Frame(0.01);
    }
    return bell.rings;
  };
  EXPECT_EQ(click({640, 360}), 1);
  EXPECT_EQ(click({900, 360}), 1) << "beside it";
  auto& before = Make<BoxCollider>("before", {0, 0, -5});
  EXPECT_EQ(click({640, 360}), 1) << "hidden";
  before.GetSceneObject().SetLayer(4);
  // The bell is still on layer 0, while the box in front is now on layer 4, so the box neither
  // shows nor blocks the click.
  camera.settings.cullingMask = {LayerMask::Bit(0)};
  EXPECT_EQ(click({640, 360}), 2) << "which the camera doesn't show";
}

}  // namespace
}  // namespace engine
