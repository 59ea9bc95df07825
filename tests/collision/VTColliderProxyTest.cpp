/*
 * Checks how colliders turn their stored description and the scale and pose of their object into
 * shapes, and when those shapes follow the object. A typical test makes a collider, changes pose,
 * scale or size, lets it catch up through RefreshShapes, DoInit or DoUpdate, and compares the
 * shape with numbers worked out by hand. Further tests cover descriptions read from scenes, the
 * sphere around several shapes, copies, a simpler collider, values stored per collider and the
 * layer matrix.
 */
#include "collision/VTColliderProxy.h"

#include <gtest/gtest.h>

#include "collision/ColliderData.h"
#include "collision/ColliderProxy.h"
#include "collision/VTSyncConfig.h"
#include "engine/Instantiate.h"
#include "tests/collision/Colliders.h"
#include "tests/collision/Values.h"

namespace Lockstep::Collision {
namespace {

class VTColliderProxyTest : public testing::Test {
 protected:
  VTColliderProxyTest() { engine::Registry::Add<VTColliderProxy>(); }
  engine::World world;
};

// The EXPECT reports a wrong kind but does not stop the cast below it. An ASSERT cannot be used in
// a function that returns a value.
template <class T>
const T& ShapeOfKind(const VTColliderProxy& collider) {
  EXPECT_EQ(collider.Collider()->ColType(), T::Kind);
  return static_cast<const T&>(*collider.Collider());
}

TEST_F(VTColliderProxyTest, BuildsEachKindScaledAroundItsOffset) {
  const auto make = [&](EColType kind) -> const VTColliderProxy& {
    VTColliderProxy& collider = MakeCollider("x", V(10, 0, 0), {V(1, 1, 1), F(0.5), V(2, 4, 6), F(3), kind});
    // The offset (1, 1, 1) becomes (2, 3, 4), which puts the centre at (12, 3, 4), and half the
    // size, (1, 2, 3), becomes (2, 6, 12).
    collider.VTTransform()->globalScale(V(2, 3, 4));
    collider.RefreshShapes();
    return collider;
  };
  const Sphere& sphere = ShapeOfKind<Sphere>(make(EColType::Sphere));
  EXPECT_EQ(sphere.c, V(12, 3, 4));
  EXPECT_EQ(sphere.r, F(1));
  const AABB& box = ShapeOfKind<AABB>(make(EColType::AABB));
  EXPECT_EQ(box.min, V(10, -3, -8));
  EXPECT_EQ(box.max, V(14, 9, 16));
  const Capsule& capsule = ShapeOfKind<Capsule>(make(EColType::Capsule));
  EXPECT_EQ(capsule.c, V(12, 3, 4));
  // The radius is taken off before scaling: half the height 3 less 0.5 is 1, times the y scale 3.
  EXPECT_EQ(capsule.hDir(), V(0, 3, 0));
  EXPECT_EQ(capsule.r, F(1));
  const OBB& turned = ShapeOfKind<OBB>(make(EColType::OBB));
  EXPECT_EQ(turned.e, V(2, 6, 12));
  EXPECT_EQ(turned.u, LAxis3D::identity);
}

TEST_F(VTColliderProxyTest, SizesAreReadScaledAndWrittenPlain) {
  VTColliderProxy& capsule = MakeCollider("x", V(0, 0, 0), CapsuleInfo(F(0.5), F(2)));
  capsule.ScaleCollider(F(1.5));
  EXPECT_EQ(capsule.Height(), F(3));
  EXPECT_EQ(capsule.radius(), F(0.75));
  EXPECT_EQ(capsule.ColliderInfo().center, V(0, 1.5, 0));
  capsule.radius(F(4));  // wider than high: a ball
  EXPECT_EQ(ShapeOfKind<Capsule>(capsule).hDir(), V(0, 0, 0));
  VTColliderProxy& box = MakeCollider("x", V(0, 0, 0), BoxInfo(V(2, 8, 4)));
  // The height does not come from the size, whose y is 8: it is 1, and then 5 under a y scale of
  // 5.
  EXPECT_EQ(box.Height(), F(1));
  box.VTTransform()->globalScale(V(3, 5, 1));
  EXPECT_EQ(box.Height(), F(5));
  EXPECT_EQ(box.radius(), F(3));
}

// The bound sphere of such a collider stands on the object's position as soon as it is built.
TEST_F(VTColliderProxyTest, AShapeIsPlacedWhereverItsObjectStands) {
  const VTColliderProxy& collider = MakeCollider("x", V(0, 1, 0), CapsuleInfo(F(0.5), F(2)));
  EXPECT_EQ(ShapeOfKind<Capsule>(collider).c, V(0, 2, 0));
}

// An attack box is sized, then turned, and only then added to the world.
TEST_F(VTColliderProxyTest, TheStartKeepsShapesThatASizeHasBuilt) {
  engine::SceneObject& object = world.CreateObject("x");
  VTTransform& pose = object.AddComponent<VTTransform>();
  VTColliderProxy& collider = object.AddComponent<VTColliderProxy>();
  collider.allColliderInfos = {BoxInfo(V(1, 1, 1), EColType::OBB)};
  collider.size(V(2, 4, 6));
  pose.Rotate(V(0, 90, 0));
  // DoInit finds the shapes that were built by size while the object was not yet turned and leaves
  // them, so the axes stay unturned.
  collider.DoInit();
  EXPECT_EQ(ShapeOfKind<OBB>(collider).u, LAxis3D::identity);
  EXPECT_EQ(ShapeOfKind<OBB>(collider).e, V(1, 2, 3));
}

TEST_F(VTColliderProxyTest, ADisabledColliderCatchesUpLater) {
  VTColliderProxy& collider = MakeCollider("x", V(0, 0, 0), SphereInfo(F(1)));
  collider.IsMoved(false);
  collider.DoUpdate();
  EXPECT_FALSE(collider.IsMoved());
  collider.SetEnabled(false);
  collider.VTTransform()->position(V(5, 0, 0));
  collider.DoUpdate();
  // The disabled collider notes that it has moved but leaves its shape at the old place until an
  // update after it is enabled.
  EXPECT_TRUE(collider.IsMoved());
  EXPECT_EQ(collider.BoundSphere().c, V(0, 0, 0));
  collider.SetEnabled(true);
  collider.DoUpdate();
  EXPECT_EQ(ShapeOfKind<Sphere>(collider).c, V(5, 0, 0));
}

// A gate that begins open: the world never updates static colliders.
TEST_F(VTColliderProxyTest, AStaticColliderThatBeginsDisabledStandsAtItsObject) {
  engine::SceneObject& object = world.CreateObject("gate");
  object.AddComponent<VTTransform>().position(V(5, 0, 0));
  VTColliderProxy& gate = object.AddComponent<VTColliderProxy>();
  gate.allColliderInfos = {SphereInfo(F(1))};
  gate.IsStatic(true);
  gate.SetEnabled(false);
  // The shapes must be built here although the collider is disabled, for enabling it later is not
  // followed by an update.
  gate.DoInit();
  gate.SetEnabled(true);
  EXPECT_EQ(gate.BoundSphere().c, V(5, 0, 0));
  EXPECT_EQ(ShapeOfKind<Sphere>(gate).c, V(5, 0, 0));
}

TEST(ColliderInfoTest, ScenesStoreRawNumbers) {
  struct : engine::LoadContext {
    void Link(engine::RefBase&, const engine::Json&, const engine::Type&) override {}
  } context;
  engine::Registry::Add<ColliderInfo>();
  ColliderInfo info;
  const engine::Json stored = engine::Json::Parse(
      R"({"center": [0, 5000, -1], "radius": 12500, "size": [1, 2, 3], "height": 20000, "colType": "Capsule"})");
  engine::ReadFields(&info, engine::TypeOf<ColliderInfo>(), stored, context);
  // 10000 raw units make one: 12500 is read as 1.25 and 20000 as 2.
  EXPECT_EQ(info, (ColliderInfo{RawV(0, 5000, -1), F(1.25), RawV(1, 2, 3), F(2), EColType::Capsule}));
}

TEST(ColliderShapeTest, TheEnclosingSphereGrowsByAsLittleAsItCan) {
  const ColliderShape small = Sphere(V(1, 0, 0), F(1));
  const ColliderShape large = Sphere(V(0, 0, 0), F(3));
  const ColliderShape apart = Sphere(V(7, 0, 0), F(1));
  const ColliderShape overlapping = Sphere(V(3, 0, 0), F(2));
  const auto around = [](const std::vector<ColliderShape>& shapes) { return EnclosingSphere(shapes); };
  EXPECT_EQ(around({}).r, F(0));
  // The small sphere ends at x = 2, inside the large one, so nothing grows.
  EXPECT_EQ(around({small, large}).r, F(3));
  EXPECT_EQ(around({large, {}, small}).c, V(0, 0, 0));
  // Both together reach from x = -3 to 8: a width of 11 gives the radius 5.5 around 2.5.
  EXPECT_EQ(around({large, apart}).r, F(5.5));
  EXPECT_EQ(around({large, apart}).c, V(2.5, 0, 0));
  EXPECT_EQ(around({large, overlapping}).r, F(4));
  EXPECT_EQ(around({large, overlapping}).c, V(1, 0, 0));
}

TEST_F(VTColliderProxyTest, CopiesBringTheirOwnShapes) {
  const VTColliderProxy& original = MakeCollider("x", V(3, 0, 0), BoxInfo(V(2, 2, 2)), true);
  engine::SceneObject& object = engine::Instantiate(original.GetSceneObject());
  world.Frame(0.1);
  const VTColliderProxy* const copy = object.GetComponent<VTColliderProxy>();
  EXPECT_TRUE(copy->IsStatic());
  // The copy has to use the VTTransform beside it. With that of the original, it would follow the
  // wrong object.
  EXPECT_EQ(copy->VTTransform(), object.GetComponent<VTTransform>());
  EXPECT_EQ(ShapeOfKind<AABB>(*copy).min, V(2, -1, -1));
}

TEST_F(VTColliderProxyTest, TheSimpleColliderIgnoresOffsetsAndFlags) {
  engine::Registry::Add<ColliderProxy>();
  const auto make = [&] {
    ColliderProxy& collider = world.CreateObject("x").AddComponent<ColliderProxy>();
    collider.AddCollider(Sphere(V(0, 0, 0), F(1)), {V(9, 9, 9), {}});
    collider.AddCollider(Sphere(V(4, 0, 0), F(1)), ColliderLocalInfo::identity);
    return &collider;
  };
  ColliderProxy& a = *make();
  ColliderProxy& b = *make();
  // The spheres reach from x = -1 to 5. With the offset (9, 9, 9) applied, the radius would be
  // larger.
  EXPECT_EQ(a.BoundSphere().r, F(3));
  a.UpdatePosition(V(20, 0, 0));
  EXPECT_FALSE(ColliderProxy::TestColliderProxy(a, b));
  b.UpdatePosition(V(21.5, 0, 0));
  b.SetEnabled(false);
  // The spheres at 20 and 21.5 overlap, and that b is disabled makes no difference.
  EXPECT_TRUE(ColliderProxy::TestColliderProxy(a, b));
}

TEST_F(VTColliderProxyTest, SceneValuesAreFoundByCollider) {
  engine::Registry::Add<collision::ColliderDataController>();
  const VTColliderProxy& listed = MakeCollider("x", V(0, 0, 0), SphereInfo(F(1)));
  const VTColliderProxy& other = MakeCollider("y", V(0, 0, 0), SphereInfo(F(1)));
  auto& controller = world.CreateObject("values").AddComponent<collision::ColliderDataController>();
  // The entry without an object must be passed over in the search.
  controller.dataInfo = {{nullptr, 1}, {&listed.GetSceneObject(), 2}};
  EXPECT_EQ(controller.GetColliderData(listed)->damageBouns, 2);
  EXPECT_EQ(controller.GetColliderData(other), nullptr);
}

TEST(VTSyncConfigTest, LayerPairsHaveOneEntry) {
  VTSyncConfig config;
  config.physics2DIgnoreMatrix[98] = 1;
  EXPECT_TRUE(config.GetIgnoreLayerCollision(3, 5));
  EXPECT_TRUE(config.GetIgnoreLayerCollision(5, 3));
  EXPECT_FALSE(config.GetIgnoreLayerCollision(4, 5));
  // The switch overrides the matrix, whose entry is still set.
  config.physics2DEnabled = false;
  EXPECT_FALSE(config.GetIgnoreLayerCollision(3, 5));
}

}  // namespace
}  // namespace Lockstep::Collision
