#include "engine/ObjectPool.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/LifeRef.h"
#include "engine/World.h"

namespace engine {
namespace {

using testing::ElementsAre;

class Bullet : public Component {
 public:
  static void Describe(TypeBuilder<Bullet>& type) { type.Name("Test.Bullet").Base<Component>(); }
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnDisabled() override { Note("disabled"); }
  void OnSpawned(ObjectPool& pool) override {
    EXPECT_TRUE(pool.IsSpawned(&GetSceneObject()));
    Note("spawned");
  }
  void OnDespawned(ObjectPool& pool) override {
    EXPECT_FALSE(pool.Despawn(GetSceneObject()));
    EXPECT_TRUE(GetSceneObject().IsActiveInHierarchy());
    Note("despawned");
  }
  void Note(const std::string& what) {
    calls.push_back(what);
    if (what == endWhen) Service<World>().Destroy(GetSceneObject());
  }
  static inline std::vector<std::string> calls;
  static inline std::string endWhen;
};

class ObjectPoolTest : public testing::Test {
 protected:
  ObjectPoolTest() {
    Registry::Add<Bullet>();
    bullet.AddComponent<Bullet>();
    Bullet::calls.clear();
    Bullet::endWhen.clear();
  }
  World world;
  SceneObject& bullet = world.CreateBlank("bullet");
  SceneObject& room = world.CreateObject("room");
  ObjectPool& pool = ObjectPool::Create("Projectile", &room.GetTransform());
};

TEST_F(ObjectPoolTest, ReusesTheCopyThatWasGivenBackLast) {
  const Transform& holder = pool.GetTransform();
  EXPECT_EQ(world.Find("room/ProjectilePool"), &pool.GetSceneObject());
  SceneObject* const first = pool.Spawn(&bullet, {1, 2, 3}, {});
  ASSERT_TRUE(first);
  EXPECT_THAT(Bullet::calls, ElementsAre("created", "enabled", "spawned"));
  EXPECT_EQ(first->GetTransform().GetPosition(), (Vector3{1, 2, 3}));
  EXPECT_EQ(first->GetTransform().GetParent(), &holder);
  SceneObject* const second = pool.Spawn(&bullet);
  first->GetTransform().SetParent(&room.GetTransform());
  first->GetTransform().SetLocalScale({9, 9, 9});

  Bullet::calls.clear();
  EXPECT_TRUE(pool.Despawn(*second));
  EXPECT_TRUE(pool.Despawn(*first));
  EXPECT_FALSE(pool.Despawn(*first));
  EXPECT_THAT(Bullet::calls, ElementsAre("despawned", "disabled", "despawned", "disabled"));
  EXPECT_FALSE(first->IsActiveSelf());
  EXPECT_EQ(first->GetTransform().GetParent(), &holder);

  EXPECT_EQ(pool.Spawn(&bullet), first);
  EXPECT_EQ(first->GetTransform().GetPosition(), Vector3::Zero());
  EXPECT_EQ(first->GetTransform().GetLocalScale(), Vector3::One());
  SceneObject& other = world.CreateBlank("other");
  EXPECT_NE(pool.Spawn(&other), second);
  EXPECT_EQ(pool.Spawn(&bullet), second);
}

TEST_F(ObjectPoolTest, PreloadsDifferentCopiesAndTakesAllBack) {
  pool.Preload(&bullet, 3);
  EXPECT_EQ(pool.GetTransform().GetChildCount(), 3u);
  for (int i = 0; i < 4; ++i) pool.Spawn(&bullet);
  EXPECT_EQ(pool.GetTransform().GetChildCount(), 4u);
  pool.DespawnAll();
  EXPECT_EQ(pool.GetSceneObject().GetComponentInChildren<Bullet>(), nullptr);
  EXPECT_EQ(pool.GetTransform().GetChildCount(), 4u);
}

TEST_F(ObjectPoolTest, ForgetsWhatOthersDestroy) {
  for (const std::string when : {"created", "enabled", "spawned"}) {
    Bullet::endWhen = when;
    EXPECT_EQ(pool.Spawn(&bullet), nullptr) << when;
  }
  for (const std::string when : {"despawned", "disabled"}) {
    Bullet::endWhen.clear();
    SceneObject* const object = pool.Spawn(&bullet);
    Bullet::endWhen = when;
    pool.Despawn(*object);
    world.Frame(0.1);
    EXPECT_EQ(pool.GetTransform().GetChildCount(), 0u) << when;
  }
  Bullet::endWhen.clear();
  const Ref<SceneObject> resting(pool.Spawn(&bullet));
  pool.Despawn(*resting);
  world.DestroyNow(*resting);
  for (int i = 0; i < 200; ++i) {
    SceneObject* const object = pool.Spawn(&bullet);
    ASSERT_TRUE(object);
    world.Destroy(*object);
    EXPECT_FALSE(pool.IsSpawned(object));
    world.Frame(0.1);
  }
}

TEST_F(ObjectPoolTest, AReferenceToALifeEndsWithIt) {
  SceneObject* const object = pool.Spawn(&bullet);
  const LifeRef<SceneObject> first(object);
  const LifeRef<Bullet> part(object->GetComponent<Bullet>());
  EXPECT_TRUE(first && part);
  pool.Despawn(*object);
  const LifeRef<SceneObject> resting(object);
  EXPECT_FALSE(first || part || resting);
  ASSERT_EQ(pool.Spawn(&bullet), object);
  EXPECT_FALSE(first || part || resting);
  EXPECT_THROW(part->GetSceneObject(), GoneReference);
  EXPECT_EQ(LifeRef<SceneObject>(object), object);
  EXPECT_TRUE(LifeRef<SceneObject>(&room)) << "what no pool made has one life";
}

TEST_F(ObjectPoolTest, ATemplateThatIsGoneGivesNothing) {
  const Ref<SceneObject> original(&bullet);
  const Ref<SceneObject> out(pool.Spawn(&bullet));
  world.DestroyNow(bullet);
  EXPECT_EQ(pool.Spawn(original.Get()), nullptr);
  pool.Despawn(*out);
  EXPECT_FALSE(out);
}

TEST_F(ObjectPoolTest, TheNewestPoolOfAKeyIsFound) {
  const Ref<SceneObject> old(pool.Spawn(&bullet));
  SceneObject& nextRoom = world.CreateObject("next room");
  ObjectPool& next = ObjectPool::Create("Projectile", &nextRoom.GetTransform());
  EXPECT_EQ(ObjectPool::Find("Projectile"), &next);
  world.Destroy(room);
  EXPECT_EQ(ObjectPool::Find("Projectile"), &next);
  EXPECT_FALSE(old);

  const Ref<SceneObject> own(next.Spawn(&bullet)), strange(&world.CreateObject("strange"));
  ObjectPool::Release("Projectile", *own);
  ObjectPool::Release("Projectile", *strange);
  EXPECT_TRUE(own && !own->IsActiveSelf());
  EXPECT_FALSE(strange);
  world.Destroy(nextRoom);
  EXPECT_EQ(ObjectPool::Find("Projectile"), nullptr);
}

}  // namespace
}  // namespace engine
