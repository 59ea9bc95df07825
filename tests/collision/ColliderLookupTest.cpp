/*
 * Tests how the collider and the radius of a scene object are looked up, and where a floating
 * pivot is placed above it. The lookups consider the object and what stands below it. Between
 * calls the tests change triggers, active state, scale and components to see which of these count.
 */
#include "collision/ColliderLookup.h"

#include <gtest/gtest.h>

#include "collision/DesignedPose.h"
#include "core/OnlyShown.h"
#include "engine/scene/physics/EngineCollider.h"
#include "tests/collision/Colliders.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {
namespace {

class ColliderLookupTest : public testing::Test {
 protected:
  ColliderLookupTest() { engine::Registry::Add<VTColliderProxy>(); }
  engine::World world;
};

TEST_F(ColliderLookupTest, PrefersSolidColliders) {
  VTColliderProxy& own = MakeCollider("door", V(0, 0, 0), SphereInfo(F(1)));
  VTColliderProxy& child = MakeCollider("leaf", V(0, 0, 0), SphereInfo(F(2)), false, own.VTTransform());
  const engine::SceneObject& door = own.GetSceneObject();
  EXPECT_EQ(UtilEx::GetVTCollider(door), &own);
  own.IsTrigger = true;
  child.GetSceneObject().SetActive(false);
  // A solid collider of a child wins over the object's own trigger, even while the child is
  // inactive. When both are triggers, the object's own comes first again.
  EXPECT_EQ(UtilEx::GetVTCollider(door), &child);
  EXPECT_EQ(CommonExtern::GetVTColliderRadius(door), F(2));
  child.IsTrigger = true;
  EXPECT_EQ(UtilEx::GetVTCollider(door), &own);
  EXPECT_EQ(CommonExtern::GetVTColliderRadius(world.CreateObject("air")), F(0));
}

TEST_F(ColliderLookupTest, TheRenderedScaleDoesNotChangeTheRadius) {
  engine::AddTypes<VTTransform, engine::BoxCollider>();
  engine::SceneObject& hero = world.CreateObject("hero");
  EXPECT_EQ(CommonExtern::GetColliderRadius(hero), 0);
  hero.GetTransform().SetLocalScale({2, 1, 1});
  hero.AddComponent<engine::BoxCollider>().size = {3, 0, 4};
  // The size (3, 0, 4) has a length of 5, and the scale of 2 makes that 10.
  EXPECT_EQ(CommonExtern::GetColliderRadius(hero), 10);
  hero.AddComponent<VTTransform>();
  hero.GetTransform().SetLocalScale({5, 5, 5});
  // The scale of 2 from before the VTTransform was added still counts; the new scale of 5 would
  // give 25.
  EXPECT_EQ(CommonExtern::GetColliderRadius(hero), 10);
}

TEST_F(ColliderLookupTest, AnAnimatedSizeDoesNotChangeTheRadius) {
  engine::AddTypes<DesignedPose, engine::BoxCollider>();
  engine::SceneObject& portal = world.CreateObject("portal");
  portal.AddComponent<engine::BoxCollider>().size = {3, 0, 4};
  // Has to come before the scale changes: the radius stays 5, where a scale of 3 would make it 15.
  DesignedPose::Keep(portal);
  portal.GetTransform().SetLocalScale({3, 3, 3});
  EXPECT_EQ(CommonExtern::GetColliderRadius(portal), 5);
}

// A device may show it while others don't.
TEST_F(ColliderLookupTest, TheObjectOfACameraMakesNothingWider) {
  engine::AddTypes<core::OnlyShown, engine::BoxCollider>();
  engine::SceneObject& hall = world.CreateObject("hall");
  engine::SceneObject& camera = world.CreateObject("camera", &hall.GetTransform());
  camera.AddComponent<engine::BoxCollider>().size = {3, 0, 4};
  EXPECT_EQ(CommonExtern::GetColliderRadius(hall), 5);
  camera.AddComponent<core::OnlyShown>();
  // The camera's box gave its parent the radius of 5 above. With OnlyShown beside it, the box no
  // longer counts.
  EXPECT_EQ(CommonExtern::GetColliderRadius(hall), 0);
}

// As for a chest, which is created before what stands below it.
TEST_F(ColliderLookupTest, PivotsStandAboveAColliderThatIsCreatedLater) {
  engine::SceneObject& chest = world.CreateBlank("chest");
  engine::SceneObject& lid = world.CreateBlank("lid", &chest.GetTransform());
  lid.AddComponent<VTTransform>();
  lid.AddComponent<VTColliderProxy>().allColliderInfos = {CapsuleInfo(F(0.5), F(2))};
  // The infos are set without a call of DoInit. The capsule reaches from y = 0 to 2, and 1 more
  // gives 3.
  const engine::Transform& pivot = UtilEx::GetFloatingPivot(chest.GetTransform(), "HudTextPivot", 1);
  EXPECT_EQ(pivot.GetLocalPosition(), engine::Vector3(0, 3, 0));
}

TEST_F(ColliderLookupTest, PivotsStandAboveTheCollider) {
  const VTColliderProxy& collider = MakeCollider("hero", V(0, 0, 0), CapsuleInfo(F(0.5), F(2)));
  engine::Transform& root = collider.GetTransform();
  root.SetPosition({5, 0, 0});
  root.SetLocalScale({2, 4, 1});
  engine::Transform& pivot = UtilEx::GetFloatingPivot(root, "HudPivot", {1, 1, 1});
  // The offset is added to the capsule's top at y = 2 and is not stretched by the root's scale: (5
  // + 1, 2 + 1, 1).
  EXPECT_EQ(pivot.GetPosition(), engine::Vector3(6, 3, 1));
  // A pivot of that name exists by now, so it is returned where it stands, and the 9 has no
  // effect.
  EXPECT_EQ(&UtilEx::GetFloatingPivot(root, "HudPivot", 9), &pivot);
  EXPECT_EQ(pivot.GetPosition(), engine::Vector3(6, 3, 1));
  UtilEx::ResetFloatingPivot(pivot, {0, 9, 0});
  EXPECT_EQ(pivot.GetPosition(), engine::Vector3(5, 11, 0));
  pivot.SetParent(nullptr);
  UtilEx::ResetFloatingPivot(pivot, {0, 9, 0});
  // Without a parent there is no collider to stand above, and the offset alone is the position.
  EXPECT_EQ(pivot.GetPosition(), engine::Vector3(0, 9, 0));
}

}  // namespace
}  // namespace Lockstep::Collision
