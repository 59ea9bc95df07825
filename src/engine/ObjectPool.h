// Named pools that copy templates ahead of need. Every object that a pool spawns is new: returned ones are
// never spawned again. Each pool is a component of an object of its own, the holder, named "<key>Pool". When
// the holder is destroyed, the pool and all objects below the holder end too.
#pragma once

#include <unordered_map>

#include "engine/SceneObject.h"

namespace engine {

class ObjectPool final : public Component {
 public:
  static void Describe(TypeBuilder<ObjectPool>& type);

  // Creates a pool with its holder below `parent`. Find returns the newest pool of a key.
  static ObjectPool& Create(std::string key, Transform* parent = nullptr);
  // Null when no pool of that key exists.
  static ObjectPool* Find(std::string_view key);
  // Raised after an object has returned to its pool.
  static inline Event<> onReturned;
  // Returns `object` to the pool of that key if it was spawned there; destroys it otherwise.
  static void Release(std::string_view key, SceneObject& object);

  // Whether `object` belongs to a copy that its pool has taken back or not spawned yet. An object that a pool
  // has spawned is in use even below such a copy, as a rider on a returned mount is.
  static bool IsUnused(const SceneObject& object);

  const std::string& GetKey() const { return key_; }

  // Returns an active copy of the template, below the holder. It gets the template's local pose, or the given
  // pose in the world. After the copy was created and enabled, OnSpawned runs on its own components, not on
  // those of its children. Null without a template, or when a callback has destroyed or returned the copy.
  SceneObject* Spawn(const SceneObject* original) { return Spawn(original, nullptr, nullptr); }
  SceneObject* Spawn(const SceneObject* original, Vector3 position, Quaternion rotation) {
    return Spawn(original, &position, &rotation);
  }
  // Whether this pool has spawned `object` and not taken it back.
  bool IsSpawned(const SceneObject* object) const;
  // All spawned objects, in the order they were spawned.
  std::vector<Ref<SceneObject>> GetSpawned() const;
  // Runs OnDespawned, deactivates the object and puts it below the holder. False when it isn't spawned.
  // Callers may still use a returned object for a while: it is destroyed when kKept later copies of its
  // template have returned.
  bool Despawn(SceneObject& object);
  // Returns all spawned objects to the pool, in the order they were spawned.
  void DespawnAll();
  // Copies the template until `count` copies are ready for Spawn. They get no callbacks before.
  void Preload(const SceneObject* original, int count);
  // Preloads copies and replaces spawned ones, one in each frame, so that ticks needn't copy.
  void KeepReady(const SceneObject* original, int count);

  void OnFrame() override;

 private:
  static constexpr size_t kKept = 32;

  struct Copy {
    Ref<SceneObject> object;
    int32_t original;
  };
  struct Shelf {
    Ref<SceneObject> original;
    std::vector<Ref<SceneObject>> ready;     // copies that were never active
    std::vector<Ref<SceneObject>> returned;  // the oldest first
    int readyCount = 0;                      // how many copies OnFrame keeps ready
  };

  SceneObject* Spawn(const SceneObject* original, const Vector3* position, const Quaternion* rotation);
  Shelf& GetShelf(const SceneObject& original);
  SceneObject& TakeReady(const SceneObject& original);
  SceneObject& MakeCopy(const SceneObject& original);
  void Keep(SceneObject& object, Shelf& shelf);
  void Notify(SceneObject& object, void (Component::*notice)(ObjectPool&));
  void Forget();

  std::string key_;
  std::unordered_map<int32_t, Copy> copies_;    // copies by their instance id
  std::unordered_map<int32_t, Shelf> shelves_;  // shelves by the instance id of their template
  size_t cleanUpAt_ = 64;
  uint32_t lastLife_ = 1;  // 1 is the life of objects that no pool has spawned
};

}  // namespace engine
