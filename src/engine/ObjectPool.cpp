/*
 * Makes copies of templates ahead of need, hands each out once and destroys it some time after its
 * return. A copy's life_ tells its state: 1 while it waits, a rising number from 2 on when
 * spawned, 0 after its return. Spawn takes a copy from the shelf of its template or makes one;
 * Despawn moves it to the returned list, where Keep pushes out the oldest. Callbacks may destroy
 * or return objects, or end the pool, so the code checks again after them.
 */
#include "engine/ObjectPool.h"

#include <algorithm>

#include "engine/Guard.h"
#include "engine/Instantiate.h"
#include "engine/World.h"

namespace engine {
namespace {

// All pools, the newest last. Destroyed ones read as null.
std::vector<Ref<ObjectPool>> pools;

// Whether a pool has spawned the object and not taken it back.
bool WasSpawned(const SceneObject& object) {
  // A new object has life 1 and a returned one 0; the first spawn of a pool gives 2.
  return object.GetLife() > 1;
}

// Moves objects that pools have spawned from below a returned copy to another, where they stay inactive. Such
// an object is a rider whose mount has returned.
void SaveSpawned(Transform& from, Transform& to) {
  const auto children = from.GetChildren();
  // Works on a copy of the list, because SetParent changes the children while the loop runs. A
  // spawned child moves with everything below it, so the search needn't go deeper there.
  for (Transform* const child : std::vector(children.begin(), children.end())) {
    if (WasSpawned(child->GetSceneObject())) {
      child->SetParent(&to);
    } else {
      SaveSpawned(*child, to);
    }
  }
}

}  // namespace

void ObjectPool::Describe(TypeBuilder<ObjectPool>& type) {
  type.In("Engine").Base<Component>();
}

ObjectPool& ObjectPool::Create(std::string key, Transform* parent) {
  SceneObject& holder = Service<World>().CreateObject(Format("{0}Pool", key), parent);
  auto& pool = holder.AddComponent<ObjectPool>();
  // Moved from last, as the holder's name above still needs the key.
  pool.key_ = std::move(key);
  std::erase(pools, nullptr);
  pools.emplace_back(&pool);
  return pool;
}

ObjectPool* ObjectPool::Find(std::string_view key) {
  // Runs from the newest to the oldest. The test comes before the decrement, so index 0 is still
  // visited and the unsigned counter never wraps inside the loop.
  for (size_t i = pools.size(); i-- > 0;) {
    if (pools[i] && pools[i]->key_ == key) return pools[i].Get();
  }
  return nullptr;
}

void ObjectPool::Release(std::string_view key, SceneObject& object) {
  ObjectPool* const pool = Find(key);
  // Despawn also refuses an object that was returned before, so releasing it a second time
  // destroys it.
  if (!pool || !pool->Despawn(object)) Service<World>().Destroy(object);
}

bool ObjectPool::IsUnused(const SceneObject& object) {
  // Climbs until an ancestor settles it. A spawned one is asked for first, so a rider counts as
  // used even below a returned mount. A part of a waiting copy has life 1, and the climb ends at
  // the copy, whose parent is the holder.
  for (const Transform* at = &object.GetTransform(); at; at = at->GetParent()) {
    if (WasSpawned(at->GetSceneObject())) return false;
    const Transform* const parent = at->GetParent();
    if (at->GetSceneObject().GetLife() == 0 || (parent && parent->GetComponent<ObjectPool>())) return true;
  }
  return false;
}

SceneObject* ObjectPool::Spawn(const SceneObject* original, const Vector3* position,
                               const Quaternion* rotation) {
  if (!original || !original->IsAlive() || !IsAlive()) return nullptr;
  const Ref<SceneObject> object(&TakeReady(*original));
  Transform& transform = object->GetTransform();
  const Transform& pose = original->GetTransform();
  // Set anew on each spawn, since the template may have changed after the copy was made. A given
  // world pose then replaces position and rotation; the scale stays the template's.
  transform.SetLocalPosition(pose.GetLocalPosition());
  transform.SetLocalRotation(pose.GetLocalRotation());
  transform.SetLocalScale(pose.GetLocalScale());
  if (position) transform.SetPosition(*position);
  if (rotation) transform.SetRotation(*rotation);

  // Set before activation, so that callbacks run by SetActive already see a spawned object and can
  // return it.
  object->life_ = ++lastLife_;
  object->SetActive(true);
  // Activation may have destroyed or returned the object, and OnSpawned may do so too, hence the
  // second test below.
  if (IsSpawned(object.Get())) Notify(*object, &Component::OnSpawned);
  return IsSpawned(object.Get()) ? object.Get() : nullptr;
}

ObjectPool::Shelf& ObjectPool::GetShelf(const SceneObject& original) {
  Shelf& shelf = shelves_[original.GetInstanceID()];
  shelf.original = const_cast<SceneObject*>(&original);
  return shelf;
}

SceneObject& ObjectPool::TakeReady(const SceneObject& original) {
  auto& ready = GetShelf(original).ready;
  while (!ready.empty()) {
    const Ref<SceneObject> object = std::move(ready.back());
    ready.pop_back();
    // Skips copies that were destroyed while they waited.
    if (object) return *object;
  }
  return MakeCopy(original);
}

// The copy stays inactive until Spawn has set its pose.
SceneObject& ObjectPool::MakeCopy(const SceneObject& original) {
  // Cleaning up waits until the number of copies has doubled, so its cost is spread over many
  // copies.
  if (copies_.size() >= cleanUpAt_) Forget();
  SceneObject& object = CopyTree(original);
  object.SetActive(false);
  object.GetTransform().SetParent(&GetTransform(), false);
  copies_.emplace(object.GetInstanceID(), Copy{&object, original.GetInstanceID()});
  return object;
}

bool ObjectPool::IsSpawned(const SceneObject* object) const {
  if (!object || !WasSpawned(*object)) return false;
  // Life alone doesn't tell which pool spawned the object, so it must also be among this pool's
  // copies.
  const auto copy = copies_.find(object->GetInstanceID());
  return copy != copies_.end() && copy->second.object;
}

bool ObjectPool::Despawn(SceneObject& object) {
  if (!IsSpawned(&object)) return false;
  // Looked up before the callbacks, which may spawn and so let Forget change the table.
  const int32_t original = copies_.at(object.GetInstanceID()).original;
  object.life_ = 0;  // set first, so that the callbacks can't return the object again
  Notify(object, &Component::OnDespawned);
  object.SetActive(false);
  // A callback has destroyed the object: nothing is left to keep, and onReturned isn't raised.
  if (!object.IsAlive()) return true;
  if (IsAlive()) {
    object.GetTransform().SetParent(&GetTransform(), false);
    // The shelf is looked up by id, since the template may be gone by now.
    Keep(object, shelves_[original]);
  } else {
    Service<World>().Destroy(object);
  }
  onReturned();
  return true;
}

// Destroys an older copy at once, not between ticks: a reference to it must end in the same tick on all
// clients.
void ObjectPool::Keep(SceneObject& object, Shelf& shelf) {
  shelf.returned.emplace_back(&object);
  // With kKept at 32, the 33rd return pushes out the first.
  if (shelf.returned.size() <= kKept) return;
  const Ref<SceneObject> oldest = std::move(shelf.returned.front());
  shelf.returned.erase(shelf.returned.begin());
  if (!oldest) return;
  // Must come before the destruction, which would take riders below the old copy with it.
  SaveSpawned(oldest->GetTransform(), object.GetTransform());
  copies_.erase(oldest->GetInstanceID());
  Service<World>().Destroy(*oldest);
}

std::vector<Ref<SceneObject>> ObjectPool::GetSpawned() const {
  std::vector<Ref<SceneObject>> spawned;
  for (const auto& [id, copy] : copies_) {
    if (copy.object && WasSpawned(*copy.object)) spawned.push_back(copy.object);
  }
  // The map has no useful order, but lives rise with each spawn, so sorting by life gives the
  // order of spawning.
  std::ranges::sort(spawned, {}, [](const auto& object) { return object->GetLife(); });
  return spawned;
}

void ObjectPool::DespawnAll() {
  // Goes through a snapshot, because callbacks may return or destroy other objects on the way.
  for (const auto& object : GetSpawned()) {
    if (object) Despawn(*object);
  }
}

void ObjectPool::Preload(const SceneObject* original, int count) {
  if (!original || !original->IsAlive()) return;
  // The reference stays valid while copies are made: Forget drops shelves of destroyed templates,
  // not this one, and a growing unordered_map doesn't move its elements.
  auto& ready = GetShelf(*original).ready;
  while (std::ssize(ready) < count) ready.emplace_back(&MakeCopy(*original));
}

void ObjectPool::KeepReady(const SceneObject* original, int count) {
  Preload(original, count);
  if (original && original->IsAlive()) GetShelf(*original).readyCount = count;
}

void ObjectPool::OnFrame() {
  for (auto& [id, shelf] : shelves_) {
    const auto count = static_cast<int>(shelf.ready.size());
    // Makes one copy for the whole pool, not one for each shelf. The return also matters because
    // copying can run Forget, which may erase shelves and would upset the loop.
    if (count < shelf.readyCount && shelf.original) return Preload(shelf.original.Get(), count + 1);
  }
}

void ObjectPool::Notify(SceneObject& object, void (Component::*notice)(ObjectPool&)) {
  const auto components = object.GetComponents();
  // A callback may add or remove components, so the receivers are fixed first and each is tested
  // before its turn.
  const std::vector<Ref<Component>> receivers(components.begin(), components.end());
  for (const auto& receiver : receivers) {
    if (receiver) Guard(*receiver, [&] { (receiver.Get()->*notice)(*this); });
  }
}

// Drops destroyed copies, and destroys the unused and returned copies of destroyed templates.
void ObjectPool::Forget() {
  std::erase_if(shelves_, [](const auto& entry) {
    const Shelf& shelf = entry.second;
    if (shelf.original) return false;
    for (const auto* const objects : {&shelf.ready, &shelf.returned}) {
      for (const auto& object : *objects) {
        if (object) Service<World>().Destroy(*object);
      }
    }
    return true;
  });
  std::erase_if(copies_, [](const auto& entry) { return !entry.second.object; });
  // With 100 copies left the next cleanup comes at 200; with 20 left it comes at 64.
  cleanUpAt_ = std::max<size_t>(64, 2 * copies_.size());
}

}  // namespace engine
