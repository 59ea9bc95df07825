// Named pools that keep copies of templates for reuse. Each pool is a component of an object of its own, the
// holder, named "<key>Pool". When the holder is destroyed, the pool and all objects below the holder end too.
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
  // Returns `object` to the pool of that key if it was spawned there; destroys it otherwise.
  static void Release(std::string_view key, SceneObject& object);

  const std::string& GetKey() const { return key_; }

  // Returns an active copy of the template, below the holder: the copy returned to the pool last, or a new
  // one. It gets the template's local pose, or the given pose in the world. Reused copies keep the values of
  // their fields. After the copy was enabled, OnSpawned runs on its own components, not on those of its
  // children. Null without a template, or when a callback has destroyed or returned the copy.
  SceneObject* Spawn(const SceneObject* original) { return Spawn(original, nullptr, nullptr); }
  SceneObject* Spawn(const SceneObject* original, Vector3 position, Quaternion rotation) {
    return Spawn(original, &position, &rotation);
  }
  // Whether this pool has spawned `object` and not taken it back.
  bool IsSpawned(const SceneObject* object) const;
  // All spawned objects, in the order they were spawned.
  std::vector<Ref<SceneObject>> GetSpawned() const;
  // Runs OnDespawned, deactivates the object and puts it below the holder. False when it isn't spawned.
  bool Despawn(SceneObject& object);
  // Returns all spawned objects to the pool, in the order they were spawned.
  void DespawnAll();
  // Spawns `count` copies at once, then gives them back in the same order.
  void Preload(const SceneObject* original, int count);

 private:
  // A copy of a template. The pool lists its copies by instance id.
  struct Copy {
    Ref<SceneObject> object;
    int32_t original;
    bool out;
    uint64_t spawnOrder;  // higher for each later spawn; the order of GetSpawned
  };
  struct Shelf {
    Ref<SceneObject> original;
    std::vector<Ref<SceneObject>> resting;
  };

  SceneObject* Spawn(const SceneObject* original, const Vector3* position, const Quaternion* rotation);
  SceneObject* TakeResting(const SceneObject& original);
  SceneObject& MakeCopy(const SceneObject& original);
  void Notify(SceneObject& object, void (Component::*notice)(ObjectPool&));
  void Forget();

  std::string key_;
  std::unordered_map<int32_t, Copy> copies_;
  std::unordered_map<int32_t, Shelf> shelves_;  // shelves by the instance id of their template
  size_t cleanUpAt_ = 64;
  uint64_t turn_ = 0;
};

}  // namespace engine
