// Moving the main camera with fingers on the screen.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/MessengerEvents.h"
#include "engine/scene/physics/Physics.h"
#include "interface/Types.h"
#include "interface/controls/UIFingerControl.h"
#include "interface/controls/UIRotator.h"
#include "tests/engine/ui/Page.h"
#include "view/camera/GameMainCamera.h"

namespace interface {
namespace {

using engine::TouchPhase;
using engine::Vector2;
using engine::Vector3;

// Finger reports of the page reach the control on ground, which moves eye through the shared
// GameMainCamera, and Moved reads the result off eye.
class CameraTouchTest : public testing::Test, protected engine::ui::Page {
 protected:
  // The surface covers the upper half of what the camera sees.
  struct Surface final : engine::PhysicsWorld {
    // Makes itself the current physics for as long as it lives, so that rays end up in Cast.
    Surface() { current = this; }
    ~Surface() override { current = nullptr; }
    std::vector<engine::RaycastHit> Cast(const engine::Ray& ray, float, engine::LayerMask) override {
      if (ray.direction.y <= 0) return {};
      return {{.collider = collider, .point = {}, .normal = {}}};
    }
    int32_t Move(engine::CharacterController&, Vector3) override { return 0; }
    engine::Ref<engine::EngineCollider> collider;
  } surface;

  CameraTouchTest() {
    RegisterTypes();
    battle::GameMainCamera::Instance->SetGameMainCamera(&eye.AddComponent<engine::Camera>(), nullptr);
    // Set here and not at the member itself, since surface is built before ground exists.
    surface.collider = &ground.AddComponent<engine::BoxCollider>();
    control = &ground.AddComponent<UIFingerControl>();
    control->useMouse = false;
  }
  // The instance outlives the fixture, so it must let go of eye before the world goes.
  ~CameraTouchTest() override { battle::GameMainCamera::Instance->SetGameMainCamera(nullptr, nullptr); }
  // How far the camera went since the last call.
  Vector3 Moved() {
    const Vector3 now = eye.GetTransform().GetPosition();
    // Leaves the present place in last and subtracts the former one, so each call starts a new
    // measurement.
    return now - std::exchange(last, now);
  }

  engine::SceneObject& eye = world.CreateObject("eye");
  engine::SceneObject& ground = world.CreateObject("ground");
  engine::Ref<UIFingerControl> control;
  Vector3 last;
};

TEST_F(CameraTouchTest, OneFingerPansAndTwoZoomOnceAllowed) {
  Down({0, 100});
  Move({50, 100});
  Up({50, 100});
  EXPECT_EQ(Moved(), Vector3());
  core::Messenger::Broadcast(MessengerEvents::ON_ENABLE_FINGERCONTROL, true);
  Down({0, 100});
  Move({50, 200});
  // The finger went by (50, 100) and the camera the opposite way, one unit for 50 pixels.
  EXPECT_EQ(Moved(), (Vector3{-1, 0, -2}));
  // Beside the surface nothing moves, and back on it the way counts.
  Move({50, -100});
  EXPECT_EQ(Moved(), Vector3());
  Move({100, 200});
  // Counted from (50, 200), the last point on the surface. From (50, -100) it would have been -6
  // along z.
  EXPECT_EQ(Moved(), (Vector3{-1, 0, 0}));
  // The frame in which a pan becomes a pinch only measures.
  Down({200, 200}, 1);
  Move({300, 200}, 1);
  EXPECT_EQ(Moved(), Vector3());
  Move({400, 200}, 1);
  // The first finger rests at (100, 200), so the distance grows from 200 to 300, and 100 pixels
  // make one unit.
  EXPECT_EQ(Moved(), (Vector3{0, 0, 1}));
  Up({400, 200}, 1);
  // Drops what lifting the finger may have moved, so that the check below sees the two moves
  // alone.
  Moved();
  Move({0, 200});
  Move({50, 200});
  EXPECT_EQ(Moved(), Vector3()) << "first all fingers must be lifted";
}

TEST_F(CameraTouchTest, ARotatorGlidesOut) {
  auto& rotator = MakeTarget("rotator", {}, {100, 100}).GetSceneObject().AddComponent<UIRotator>();
  std::vector<float> turned;
  rotator.onRotate = [&](Vector2 delta) { turned.push_back(delta.x); };
  rotator.OnDrag({10, 0});
  Step();
  Step();
  EXPECT_THAT(turned, testing::Pointwise(testing::FloatEq(), std::vector<float>{0.8f, 0.64f}));
  for (int i = 0; i < 40; ++i) Step();
  float sum = 0;
  for (const float one : turned) sum += one;
  // Each turn is 0.8 of the one before, which adds up to 0.8 / (1 - 0.8) = 4. After 24 such turns
  // 4 * 0.8^24, about 0.019, would still be missing, so the glide has to hand out its rest at the
  // end instead of fading on.
  EXPECT_NEAR(sum, 4, 1e-4);
  EXPECT_LT(turned.size(), 25);
  rotator.OnDrag({10, 0});
  // A press stops the glide that the drag has just begun. The list is cleared after it, so only
  // turns of the next frame would count.
  rotator.OnPress(true);
  turned.clear();
  Step();
  EXPECT_TRUE(turned.empty());
}

}  // namespace
}  // namespace interface
