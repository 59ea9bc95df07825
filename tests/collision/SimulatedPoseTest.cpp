/*
 * Checks that a pose for the simulation comes from the VTTransform on an object or above it, not
 * from the shown transform, which may still be on its way. The test records a simulated pose on
 * the platform, moves only the shown transform away and then compares. Objects without a simulated
 * pose to rely on fall back to the shown one.
 */
#include "collision/SimulatedPose.h"

#include <gtest/gtest.h>

#include "math/LMathExtension.h"

namespace Lockstep::Collision {
namespace {

using engine::Quaternion;
using engine::Vector3;

TEST(SimulatedPose, DoesNotFollowWhatIsShown) {
  engine::World world;
  engine::Registry::Add<VTTransform>();
  engine::SceneObject& fixed = world.CreateObject("Fixed");
  fixed.GetTransform().SetPosition({0, 0, 0.25f});
  engine::SceneObject& platform = world.CreateObject("Platform", &fixed.GetTransform());
  platform.GetTransform().SetLocalPosition({10, 0, 0});
  platform.GetTransform().SetLocalRotation(Quaternion::Euler({0, 90, 0}));
  platform.GetTransform().SetLocalScale({2, 2, 2});
  // Added while the platform stands at its first place. The shown transform is changed only after
  // this, so the two poses differ.
  const auto& pose = platform.AddComponent<VTTransform>();
  engine::SceneObject& place = world.CreateObject("Place", &platform.GetTransform());
  place.GetTransform().SetLocalPosition({0, 0, 3});
  // Still on its way there.
  platform.GetTransform().SetPosition({4, 0, 0});
  platform.GetTransform().SetRotation({});

  EXPECT_EQ(SimulatedPose(platform.GetTransform()).GetPosition(), pose.position());
  EXPECT_EQ(SimulatedPose(platform.GetTransform()).GetRotation(), pose.rotation());
  EXPECT_EQ(SimulatedPose(platform.GetTransform()).GetForward(), pose.forward());
  const SimulatedPose below(place.GetTransform());
  // Place lies (0, 0, 3) from the platform, which is scaled by 2 to 6 and turned 90 degrees about
  // y onto x: 10 + 6 = 16. The 0.25 comes from Fixed.
  EXPECT_LT(engine::Distance(below.GetFloatPosition(), {16, 0, 0.25f}), 0.01f);
  EXPECT_LT(engine::Distance(Math::LMathExtension::ToVector3(below.GetForward()), Vector3::Right()), 0.01f);
  EXPECT_EQ(SimulatedPose(fixed.GetTransform()).GetFloatPosition(), fixed.GetTransform().GetPosition());
  // Never active, so without a simulated pose of its own.
  engine::SceneObject& hidden = world.CreateBlank("Hidden", &fixed.GetTransform());
  hidden.SetActive(false);
  hidden.GetTransform().SetPosition({7, 0, 0});
  hidden.AddComponent<VTTransform>();
  EXPECT_EQ(SimulatedPose(hidden.GetTransform()).GetPosition(), LVector3(7, 0, 0));
}

}  // namespace
}  // namespace Lockstep::Collision
