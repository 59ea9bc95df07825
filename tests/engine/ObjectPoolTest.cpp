/*
 * Checks a pool that hands out copies of a template, takes them back and replaces them. Bullet
 * logs its callbacks and, by way of `endWhen`, can destroy its own object in the middle of any of
 * them. A returned copy is not used again: it rests inactive below the pool for a while and is
 * then destroyed, while new copies are made ahead of need. That is why old references stay valid
 * for some time, and why LifeRef exists to tell whether an object is still in the life it was
 * found in.
 */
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
    // The pool counts the object as spawned before it tells the components.
    EXPECT_TRUE(pool.IsSpawned(&GetSceneObject()));
    Note("spawned");
  }
  void OnDespawned(ObjectPool& pool) override {
    // A nested call is refused, so a component may return its object here without starting over.
    // The object is still active at this point and is switched off afterwards.
    EXPECT_FALSE(pool.Despawn(GetSceneObject()));
    EXPECT_TRUE(GetSceneObject().IsActiveInHierarchy());
    Note("despawned");
  }
  void Note(const std::string& what) {
    calls.push_back(what);
    // Destroys the object from inside the named callback, while the pool is still working with it.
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
    // Both lists are static and would otherwise carry over from the test before.
    Bullet::calls.clear();
    Bullet::endWhen.clear();
  }
  World world;
  SceneObject& bullet = world.CreateBlank("bullet");
  SceneObject& room = world.CreateObject("room");
  ObjectPool& pool = ObjectPool::Create("Projectile", &room.GetTransform());
};

TEST_F(ObjectPoolTest, SpawnsOnlyCopiesThatHaveNeverLived) {
  const Transform& holder = pool.GetTransform();
  EXPECT_EQ(world.Find("room/ProjectilePool"), &pool.GetSceneObject());
  pool.Preload(&bullet, 2);
  // The number is a level to reach and not an amount to add, so the second call makes nothing.
  pool.Preload(&bullet, 2);
  EXPECT_EQ(holder.GetChildCount(), 2u);
  EXPECT_THAT(Bullet::calls, ElementsAre()) << "preloaded copies rest";
  std::vector<Ref<SceneObject>> earlier;
  // Four lives out of two preloaded copies: the pool has to make more instead of handing out a
  // returned one.
  for (int life = 0; life < 4; ++life) {
    Bullet::calls.clear();
    SceneObject* const object = pool.Spawn(&bullet, {1, 2, 3}, {});
    ASSERT_TRUE(object);
    EXPECT_THAT(Bullet::calls, ElementsAre("created", "enabled", "spawned"));
    EXPECT_EQ(std::ranges::count(earlier, object), 0);
    EXPECT_EQ(object->GetTransform().GetPosition(), (Vector3{1, 2, 3}));
    EXPECT_EQ(object->GetTransform().GetLocalScale(), Vector3::One());
    EXPECT_EQ(object->GetTransform().GetParent(), &holder);
    // Moved and scaled as a game might do it. The next spawn must show none of this, and Despawn()
    // has to bring the object back below the pool.
    object->GetTransform().SetParent(&room.GetTransform());
    object->GetTransform().SetLocalScale({9, 9, 9});

    Bullet::calls.clear();
    EXPECT_TRUE(pool.Despawn(*object));
    // Returning twice is harmless and answers false.
    EXPECT_FALSE(pool.Despawn(*object));
    EXPECT_THAT(Bullet::calls, ElementsAre("despawned", "disabled"));
    EXPECT_FALSE(object->IsActiveSelf());
    EXPECT_EQ(object->GetTransform().GetParent(), &holder);
    earlier.emplace_back(object);
  }
}

TEST_F(ObjectPoolTest, KeepsReturnedCopiesForAWhile) {
  SceneObject& saddle = world.CreateBlank("saddle", &bullet.GetTransform());
  // The rider comes from another pool, with the saddle inside the bullet as its template. It is
  // then seated on the mount's own saddle.
  const Ref<SceneObject> mount(pool.Spawn(&bullet)), rider(ObjectPool::Create("Rider").Spawn(&saddle));
  const Ref<SceneObject> rein(&world.CreateObject("rein", &mount->GetTransform()));
  rider->GetTransform().SetParent(mount->GetTransform().GetChildren().front());
  pool.Despawn(*mount);
  const auto returnOthers = [&](int count) {
    for (; count > 0; --count) pool.Despawn(*pool.Spawn(&bullet));
  };
  // With the mount that makes 32 resting copies, which are all kept. One more return pushes out
  // the oldest, the mount.
  returnOthers(31);
  EXPECT_TRUE(mount && rein);
  returnOthers(1);
  world.Frame(0.1);
  // The rein was an ordinary child and goes with the mount.
  EXPECT_FALSE(mount || rein);
  ASSERT_TRUE(rider) << "who sits on a returned mount outlives it";
  // The rider was spawned by a pool of its own and never returned, so it is saved from the
  // destruction. It waits inactive until somebody gives it a new parent.
  EXPECT_FALSE(rider->IsActiveInHierarchy());
  returnOthers(40);
  rider->GetTransform().SetParent(&room.GetTransform());
  EXPECT_TRUE(rider->IsActiveInHierarchy());
}

TEST_F(ObjectPoolTest, ReplacesSpawnedCopiesBetweenTicks) {
  pool.KeepReady(&bullet, 3);
  for (int i = 0; i < 3; ++i) pool.Spawn(&bullet);
  EXPECT_EQ(pool.GetTransform().GetChildCount(), 3u);
  // One copy is added per frame, which spreads the cost, until three are ready beside the three
  // that are out: 3 + 3 = 6. The last 6 shows that it stops there.
  for (const size_t count : {4u, 5u, 6u, 6u}) {
    world.Frame(0.1);
    EXPECT_EQ(pool.GetTransform().GetChildCount(), count);
  }
  EXPECT_EQ(pool.GetSpawned().size(), 3u);
  pool.DespawnAll();
  EXPECT_EQ(pool.GetSceneObject().GetComponentInChildren<Bullet>(), nullptr);
}

TEST_F(ObjectPoolTest, ForgetsWhatOthersDestroy) {
  for (const std::string when : {"created", "enabled", "spawned"}) {
    Bullet::endWhen = when;
    // An object that was destroyed during its own spawn is not handed out; the caller gets null.
    EXPECT_EQ(pool.Spawn(&bullet), nullptr) << when;
  }
  for (const std::string when : {"despawned", "disabled"}) {
    // Cleared first, so that the spawn succeeds and the object ends only on its way back.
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
  // Destroys a resting copy behind the pool's back. The many rounds that follow must not stumble
  // over what is left of it.
  world.DestroyNow(*resting);
  for (int i = 0; i < 200; ++i) {
    SceneObject* const object = pool.Spawn(&bullet);
    ASSERT_TRUE(object);
    world.Destroy(*object);
    // True as soon as Destroy() was called, before the frame in which the object really goes.
    EXPECT_FALSE(pool.IsSpawned(object));
    world.Frame(0.1);
  }
}

TEST_F(ObjectPoolTest, ALifeRefEndsWhenItsObjectReturns) {
  SceneObject* const object = pool.Spawn(&bullet);
  const LifeRef<SceneObject> first(object);
  const LifeRef<Bullet> part(object->GetComponent<Bullet>());
  EXPECT_TRUE(first && part);
  pool.Despawn(*object);
  // Made after the return, it is empty from the start, though the object itself still exists.
  const LifeRef<SceneObject> resting(object);
  EXPECT_FALSE(first || part || resting);
  EXPECT_THROW(part->GetSceneObject(), GoneReference);
  EXPECT_TRUE(LifeRef<SceneObject>(&room)) << "what no pool made has one life";
}

TEST_F(ObjectPoolTest, ADestroyedTemplateIsNotSpawned) {
  const Ref<SceneObject> original(&bullet);
  const Ref<SceneObject> out(pool.Spawn(&bullet));
  pool.KeepReady(&bullet, 2);
  pool.Spawn(&bullet);
  world.DestroyNow(bullet);
  // The pool cannot copy a template that is gone, but copies that are already out can still be
  // returned.
  EXPECT_EQ(pool.Spawn(original.Get()), nullptr);
  EXPECT_TRUE(pool.Despawn(*out));
  // KeepReady() still asks for two, and a frame must get by without the template.
  world.Frame(0.1);
  // Its copies are destroyed when the pool grows.
  SceneObject& other = world.CreateBlank("other");
  pool.Preload(&other, 100);
  EXPECT_FALSE(out);
}

TEST_F(ObjectPoolTest, TheNewestPoolOfAKeyIsFound) {
  const Ref<SceneObject> old(pool.Spawn(&bullet));
  SceneObject& nextRoom = world.CreateObject("next room");
  ObjectPool& next = ObjectPool::Create("Projectile", &nextRoom.GetTransform());
  EXPECT_EQ(ObjectPool::Find("Projectile"), &next);
  world.Destroy(room);
  // The older pool goes with its room. It must not take the key with it, as that belongs to the
  // newer one by now.
  EXPECT_EQ(ObjectPool::Find("Projectile"), &next);
  EXPECT_FALSE(old);

  const Ref<SceneObject> own(next.Spawn(&bullet)), strange(&world.CreateObject("strange"));
  ObjectPool::Release("Projectile", *own);
  // No pool made this object, so there is nowhere to return it, and it is destroyed instead.
  ObjectPool::Release("Projectile", *strange);
  EXPECT_TRUE(own && !own->IsActiveSelf());
  EXPECT_FALSE(strange);
  world.Destroy(nextRoom);
  EXPECT_EQ(ObjectPool::Find("Projectile"), nullptr);
}

}  // namespace
}  // namespace engine
