#include "engine/ObjectPool.h"

#include <algorithm>

#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/World.h"

namespace engine {
namespace {

// All pools, the newest last. Destroyed ones read as null.
std::vector<Ref<ObjectPool>> pools;

}  // namespace

void ObjectPool::Describe(TypeBuilder<ObjectPool>& type) {
  type.In("Engine").Base<Component>();
}

ObjectPool& ObjectPool::Create(std::string key, Transform* parent) {
  SceneObject& holder = Service<World>().CreateObject(Format("{0}Pool", key), parent);
  auto& pool = holder.AddComponent<ObjectPool>();
  pool.key_ = std::move(key);
  std::erase(pools, nullptr);
  pools.emplace_back(&pool);
  return pool;
}

ObjectPool* ObjectPool::Find(std::string_view key) {
  for (size_t i = pools.size(); i-- > 0;) {
    if (pools[i] && pools[i]->key_ == key) return pools[i].Get();
  }
  return nullptr;
}

void ObjectPool::Release(std::string_view key, SceneObject& object) {
  ObjectPool* const pool = Find(key);
  if (!pool || !pool->Despawn(object)) Service<World>().Destroy(object);
}

SceneObject* ObjectPool::Spawn(const SceneObject* original, const Vector3* position,
                               const Quaternion* rotation) {
  if (!original || !original->IsAlive() || !IsAlive()) return nullptr;
  SceneObject* const resting = TakeResting(*original);
  const Ref<SceneObject> object(resting ? resting : &MakeCopy(*original));
  Transform& transform = object->GetTransform();
  const Transform& pose = original->GetTransform();
  transform.SetLocalPosition(pose.GetLocalPosition());
  transform.SetLocalRotation(pose.GetLocalRotation());
  transform.SetLocalScale(pose.GetLocalScale());
  if (position) transform.SetPosition(*position);
  if (rotation) transform.SetRotation(*rotation);

  Copy& copy = copies_.at(object->GetInstanceID());
  copy.out = true;
  copy.spawnOrder = ++turn_;
  object->life_ = static_cast<uint32_t>(copy.spawnOrder);
  object->SetActive(true);
  if (IsSpawned(object.Get())) Notify(*object, &Component::OnSpawned);
  return IsSpawned(object.Get()) ? object.Get() : nullptr;
}

SceneObject* ObjectPool::TakeResting(const SceneObject& original) {
  const auto shelf = shelves_.find(original.GetInstanceID());
  if (shelf == shelves_.end()) return nullptr;
  auto& resting = shelf->second.resting;
  while (!resting.empty()) {
    const Ref<SceneObject> object = std::move(resting.back());
    resting.pop_back();
    if (object) return object.Get();
  }
  return nullptr;
}

// The copy stays inactive until Spawn has set its pose.
SceneObject& ObjectPool::MakeCopy(const SceneObject& original) {
  if (copies_.size() >= cleanUpAt_) Forget();
  SceneObject& object = CopyTree(original);
  object.SetActive(false);
  object.GetTransform().SetParent(&GetTransform(), false);
  shelves_[original.GetInstanceID()].original = const_cast<SceneObject*>(&original);
  copies_.emplace(object.GetInstanceID(), Copy{&object, original.GetInstanceID(), false, 0});
  return object;
}

bool ObjectPool::IsSpawned(const SceneObject* object) const {
  if (!object) return false;
  const auto copy = copies_.find(object->GetInstanceID());
  return copy != copies_.end() && copy->second.out && copy->second.object;
}

bool ObjectPool::Despawn(SceneObject& object) {
  if (!IsSpawned(&object)) return false;
  Copy& copy = copies_.at(object.GetInstanceID());
  // Mark the copy as returned first, so that its callbacks can't return it again.
  copy.out = false;
  object.life_ = 0;
  const int32_t original = copy.original;
  Notify(object, &Component::OnDespawned);
  object.SetActive(false);
  if (!object.IsAlive()) return true;

  const auto shelf = shelves_.find(original);
  if (!IsAlive() || shelf == shelves_.end() || !shelf->second.original) {
    Service<World>().Destroy(object);  // its template or pool is gone, so it can't be spawned again
    return true;
  }
  object.GetTransform().SetParent(&GetTransform(), false);
  shelf->second.resting.emplace_back(&object);
  return true;
}

std::vector<Ref<SceneObject>> ObjectPool::GetSpawned() const {
  std::vector<const Copy*> out;
  for (const auto& [id, copy] : copies_) {
    if (copy.out && copy.object) out.push_back(&copy);
  }
  std::ranges::sort(out, {}, &Copy::spawnOrder);
  std::vector<Ref<SceneObject>> objects;
  for (const Copy* copy : out) objects.push_back(copy->object);
  return objects;
}

void ObjectPool::DespawnAll() {
  for (const auto& object : GetSpawned()) {
    if (object) Despawn(*object);
  }
}

void ObjectPool::Preload(const SceneObject* original, int count) {
  std::vector<Ref<SceneObject>> objects;
  for (int i = 0; i < count; ++i) objects.emplace_back(Spawn(original));
  for (const auto& object : objects) {
    if (object) Despawn(*object);
  }
}

void ObjectPool::Notify(SceneObject& object, void (Component::*notice)(ObjectPool&)) {
  const auto components = object.GetComponents();
  const std::vector<Ref<Component>> receivers(components.begin(), components.end());
  for (const auto& receiver : receivers) {
    if (receiver) Guard(*receiver, [&] { (receiver.Get()->*notice)(*this); });
  }
}

// Drops destroyed copies, and destroys the resting copies of destroyed templates.
void ObjectPool::Forget() {
  std::erase_if(shelves_, [](const auto& entry) {
    const Shelf& shelf = entry.second;
    if (shelf.original) return false;
    for (const auto& object : shelf.resting) {
      if (object) Service<World>().Destroy(*object);
    }
    return true;
  });
  std::erase_if(copies_, [](const auto& entry) { return !entry.second.object; });
  cleanUpAt_ = std::max<size_t>(64, 2 * copies_.size());
}

}  // namespace engine
