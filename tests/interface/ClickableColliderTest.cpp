#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/Messenger.h"
#include "engine/scene/physics/Physics.h"
#include "interface/Types.h"
#include "interface/widgets/UIClickableCollider.h"
#include "tests/engine/ui/Page.h"
#include "view/camera/GameMainCamera.h"

namespace interface {
namespace {

using engine::TouchPhase;
using engine::ui::PointerCamera;

// Physics with one collider, which covers the middle of the screen.
class Middle final : public engine::PhysicsWorld {
 public:
  // Needs a collider that already exists, which is why the fixture holds it in an optional and
  // fills that later.
  explicit Middle(engine::EngineCollider& collider) : collider_(&collider) { current = this; }
  ~Middle() override { current = nullptr; }
  std::vector<engine::RaycastHit> Cast(const engine::Ray& ray, float, engine::LayerMask) override {
    // The ray at x = 640 passes, while the one at x = 1200 leaves too far to the side.
    if (std::abs(ray.direction.x) > 0.1f) return {};
    return {{collider_, ray.origin, {}, 1}};
  }
  int32_t Move(engine::CharacterController&, engine::Vector3) override { return 0; }

 private:
  engine::Ref<engine::EngineCollider> collider_;
};

class ClickableColliderTest : public testing::Test, protected engine::ui::Page {
 protected:
  ClickableColliderTest() {
    RegisterTypes();
    engine::SceneObject& object = world.CreateObject("Thing");
    object.SetLayer(9);
    // The page's camera takes events of all layers but 9, the layer of the thing.
    camera.eventMask = {~engine::LayerMask::Bit(9)};
    physics.emplace(object.AddComponent<engine::BoxCollider>());
    object.AddComponent<UIClickableCollider>().onClick = [this] { ++clicks; };
    battle::GameMainCamera::Instance->SetGameMainCamera(
        &world.CreateObject("Eye").AddComponent<engine::Camera>(), nullptr);
    Step();
  }
  ~ClickableColliderTest() override { battle::GameMainCamera::Instance.Release(); }

  // The finger jumps from one place to the other without a move in between. The frame after the
  // release leaves time for a click that comes late.
  void Tap(float from, float to) {
    input.ReportTouch(1, TouchPhase::Began, {from, 360});
    Step();
    input.ReportTouch(1, TouchPhase::Ended, {to, 360});
    Step();
    Step();
  }

  std::optional<Middle> physics;
  int32_t clicks = 0;
};

TEST_F(ClickableColliderTest, ATapOnTheThingClicksUnlessAWidgetLiesBefore) {
  Tap(640, 640);
  EXPECT_EQ(clicks, 1);
  Tap(640, 1200);
  Tap(1200, 640);
  EXPECT_EQ(clicks, 1) << "it begins and ends there";
  input.ReportMouse({640, 360});
  for (const bool down : {true, false}) {
    input.ReportButton(0, down);
    Step();
  }
  // Reads the count and sets it back to 1, so that the next check can expect 2 again.
  EXPECT_EQ(std::exchange(clicks, 1), 2) << "a mouse does as well";
  for (const bool down : {true, false}) input.ReportButton(0, down);
  Step();
  Step();
  EXPECT_EQ(std::exchange(clicks, 1), 2) << "also when it clicks within one frame";
  auto& widget = MakeTarget("JoystickArea", {0, 0}, {100, 100}).GetSceneObject();
  Step();
  Tap(640, 640);
  EXPECT_EQ(clicks, 2) << "sticks let it through";
  // Same widget, same place: the name alone decides whether the tap goes through.
  widget.SetName("Window");
  Tap(640, 640);
  EXPECT_EQ(clicks, 2);
}

TEST_F(ClickableColliderTest, WhatACameraOfTheSceneFindsIsNoWidgetBefore) {
  auto& scene = battle::GameMainCamera::Instance->camera()->GetSceneObject().AddComponent<PointerCamera>();
  // The count stays at 1 for two reasons: the tap in World mode adds the one, and in Interface
  // mode the box that the scene's camera finds stops the second tap.
  for (const auto mode : {PointerCamera::EventMode::World, PointerCamera::EventMode::Interface}) {
    scene.eventMode = mode;
    Step();
    Tap(640, 640);
    EXPECT_EQ(clicks, 1) << "boxes of an interface hold touches back";
  }
  scene.eventMode = PointerCamera::EventMode::World;
  // The scene's camera would let the tap through again, but now a widget of the page lies before
  // the thing.
  MakeTarget("Window", {0, 0}, {100, 100});
  Tap(640, 640);
  EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace interface
