/*
 * Checks how a VTTransform works out its world pose from its parent and its own offset, rotation
 * and scale, and how the rendered object catches up with it. Simulation values are fixed-point and
 * compared exactly, so many expectations are written as the same products of rotation, offset and
 * scale rather than as rounded literals. Writes to the pose can be read back at once, while the
 * rendered transform is checked after world.Frame has run.
 */
#include "collision/VTTransform.h"

#include <gtest/gtest.h>

#include "collision/VTColliderProxy.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {
namespace {

class VTTransformTest : public testing::Test {
 protected:
  VTTransformTest() { engine::Registry::Add<VTColliderProxy>(); }
  VTTransform& Make(VTTransform* parent = nullptr) {
    // Without a parent the object becomes a root; otherwise it hangs below the parent's scene
    // object, which is how the new VTTransform finds its VTParent.
    return world.CreateObject("x", parent ? &parent->GetTransform() : nullptr).AddComponent<VTTransform>();
  }
  engine::World world;
};

const LQuaternion kQuarter = LQuaternion::AngleAxis(LFloat::f90, LVector3::up);

TEST_F(VTTransformTest, StartsWhereTheObjectStands) {
  engine::SceneObject& parent = world.CreateObject("parent");
  parent.GetTransform().SetPosition({1, 2, 3});
  engine::SceneObject& object = world.CreateObject("x", &parent.GetTransform());
  object.GetTransform().SetLocalPosition({0.5f, 0, 0});
  const VTTransform& pose = object.AddComponent<VTTransform>();
  // The parent object carries no VTTransform, so there is no simulation parent, yet its position
  // still counts: 1 + 0.5 gives x = 1.5.
  EXPECT_EQ(pose.VTParent(), nullptr);
  EXPECT_EQ(pose.position(), V(1.5, 2, 3));
  EXPECT_EQ(pose.localPosition(), V(0.5, 0, 0));
  EXPECT_EQ(pose.rotation(), LQuaternion::identity);
  EXPECT_EQ(pose.FloatPosition(), (engine::Vector3{1.5f, 2, 3}));
}

TEST_F(VTTransformTest, AChildTurnsAndScalesItsOwnOffset) {
  VTTransform& parent = Make();
  parent.position(V(10, 0, 0));
  VTTransform& child = Make(&parent);
  child.localPosition(V(1, 0, 0));
  child.localRotation(kQuarter);
  // The child's own rotation turns its own offset before the parent's position is added.
  EXPECT_EQ(child.position(), V(10, 0, 0) + kQuarter * V(1, 0, 0));
  // Its scale is divided by the parent's and multiplied again.
  parent.globalScale(V(2, 2, 0));
  child.scale(V(4, 4, 4));
  // 4 / 2 gives 2 on x and y; on z the parent's scale is 0, and the division yields 0 instead of
  // failing.
  EXPECT_EQ(child.scale(), V(2, 2, 0));
  EXPECT_EQ(child.globalScale(), V(4, 4, 0));
  EXPECT_EQ(child.position(), V(10, 0, 0) + kQuarter * V(1, 0, 0) * V(4, 4, 0));
  // A written position is the new offset, and a written rotation counts for nothing.
  child.Identity();
  parent.globalScale(LVector3::one);
  child.position(V(3, 0, 0));
  child.rotation(kQuarter);
  // The parent stands at x = 10 and the written 3 is added to it, so reading does not return what
  // was written.
  EXPECT_EQ(child.position(), V(13, 0, 0));
  EXPECT_EQ(child.rotation(), LQuaternion::identity);
  // Without its parent it stands where it was written to.
  world.Destroy(parent);
  EXPECT_EQ(child.position(), V(3, 0, 0));
  EXPECT_EQ(child.rotation(), kQuarter);
}

TEST_F(VTTransformTest, TranslateMovesTheOffsetOnly) {
  VTTransform& pose = Make();
  pose.Translate(V(1, 2, 3));
  EXPECT_EQ(pose.position(), V(0, 0, 0));
  EXPECT_EQ(pose.localPosition(), V(1, 2, 3));
  VTTransform& child = Make(&pose);
  child.scale(V(2, 2, 2));
  child.Translate(F(1), F(0), F(0));
  child.Translate(V(1, 0, 0));  // adds to the scaled offset
  // Each call adds the step and then scales the sum: (0 + 1) * 2 = 2, then (2 + 1) * 2 = 6.
  EXPECT_EQ(child.localPosition(), V(6, 0, 0));
  child.localRotation(kQuarter);
  child.Translate(V(1, 0, 0), VTTransform::Space::World);  // replaces it
  EXPECT_EQ(child.localPosition(), kQuarter * V(1, 0, 0) * V(2, 2, 2));
}

TEST_F(VTTransformTest, TurnsInSelfAndWorldSpace) {
  VTTransform& pose = Make();
  pose.rotation(kQuarter);
  pose.localRotation(kQuarter);
  const LQuaternion tilt = LQuaternion::Euler(F(30), F(0), F(0));
  const auto unit = [](LQuaternion q) {
    q.Normalize();
    return q;
  };
  pose.Rotate(V(30, 0, 0), VTTransform::Space::World);
  // A world turn is multiplied from the left and leaves localRotation alone; a turn in self space,
  // below, is multiplied from the right and replaces localRotation.
  EXPECT_EQ(pose.rotation(), unit(tilt * kQuarter));
  EXPECT_EQ(pose.localRotation(), kQuarter);
  pose.rotation(kQuarter);
  pose.Rotate(F(30), F(0), F(0));
  EXPECT_EQ(pose.rotation(), unit(kQuarter * tilt));
  EXPECT_EQ(pose.localRotation(), tilt);

  pose.position(V(2, 0, 0));
  pose.RotateAround(V(1, 0, 0), LVector3::up, LFloat::f90);
  // The arm from the pivot (1, 0, 0) to the pose is (1, 0, 0); it is turned and added back to the
  // pivot.
  EXPECT_EQ(pose.position(), V(1, 0, 0) + kQuarter * V(1, 0, 0));
  EXPECT_EQ(pose.localRotation(), kQuarter);
}

TEST_F(VTTransformTest, TheRenderedObjectFollows) {
  VTTransform& pose = Make();
  world.Frame(0.02);
  const engine::Transform& rendered = pose.GetTransform();
  pose.position(V(3, 0, 0));
  pose.rotation(kQuarter);
  // A third of the way in each frame, however long it takes; the rotation by time.
  for (const float x : {1.0f, 2.0f, 3.0f, 3.0f}) {
    world.Frame(0.025);
    // The distance of 3 is covered in steps of 1, and the fourth frame shows that it stops at the
    // target.
    EXPECT_NEAR(rendered.GetPosition().x, x, 0.001f);
  }
  // Four frames of 0.025 leave 1/16 of the angle, as halving the rest in each frame does: 90 *
  // 15/16 is about 84.4 degrees.
  EXPECT_NEAR(rendered.GetEulerAngles().y, 90 * (1 - 1 / 16.0f), 0.3f);

  pose.IsInterpolate = false;
  pose.position(V(7, 0, 0));
  world.Frame(0.02);
  EXPECT_EQ(rendered.GetPosition(), (engine::Vector3{7, 0, 0}));
  // Also back from where others put it.
  pose.GetTransform().SetPosition({0, 0, 0});
  world.Frame(0.02);
  EXPECT_EQ(rendered.GetPosition(), (engine::Vector3{7, 0, 0}));

  pose.canSetPostion = false;
  pose.position(V(0, 0, 0));
  world.Frame(0.02);
  EXPECT_EQ(rendered.GetPosition(), (engine::Vector3{7, 0, 0}));
}

}  // namespace
}  // namespace Lockstep::Collision
