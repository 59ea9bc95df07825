// The collision world of a battle: colliders in the same order on every client, their contacts once a tick,
// and ray and region queries between ticks.
//
// World order is the order in which colliders were added or last sorted. A tick reports
//   - first, for each collider that moved, its contacts with all others, both in world order: Enter, or
//     Stay if the last tick reported the contact too;
//   - then the remaining contacts of the last tick, in the order in which they were reported: Stay or Exit.
// If both colliders have moved, their contact is reported twice, once for each as the first.
//
// Listeners may change the world. Changes count from the next pair on:
//   - An added collider becomes the last one. Colliders that are tested later in this tick find it; it
//     counts as moved itself from the next tick on.
//   - A removed collider leaves its place empty. It reports nothing more, and its contacts end without an
//     Exit. If it is added again, it gets a new id.
//   - A destroyed collider counts as removed.
//   - Enabled and active flags, poses and sizes are read again for each pair. Layers matter only to
//     queries.
//   - A disabled collider touches nothing. If that has ended a contact, the collider counts as moved when
//     it is enabled again.
//   - Clear and SortColliders end the search for contacts.
// An exception in a listener is logged and ends only that call.
#pragma once

#include "collision/PairSet.h"
#include "collision/SceneryIndex.h"
#include "collision/SphereIndex.h"
#include "collision/VTColliderComparer.h"
#include "engine/base/Delegate.h"

namespace Lockstep::Collision {

class VTCollisionSystem {
 public:
  using GlobalTriggerEvent = engine::Delegate<void(VTColliderProxy&, VTColliderProxy&, ECollisionEvent)>;

  VTCollisionSystem() = default;
  ~VTCollisionSystem() { Clear(); }
  VTCollisionSystem(const VTCollisionSystem&) = delete;
  VTCollisionSystem& operator=(const VTCollisionSystem&) = delete;

  // Raised for every contact before the colliders' own events, also for static colliders.
  GlobalTriggerEvent funcGlobalOnTriggerEvent;

  // Assigns the next id; a collider that is already here keeps its own.
  void AddCollider(VTColliderProxy& collider);
  void RemoveCollider(VTColliderProxy& collider);
  // Null without such a collider.
  VTColliderProxy* GetCollider(int32_t id) const;
  int32_t Count() const;
  // Sorts the colliders and numbers them from 0.
  void SortColliders(const VTColliderComparer& colliderComparer);
  // Removes all colliders and contacts; ids continue to count.
  void Clear();

  // Runs the collision pass of one tick.
  void DoUpdate();

  // Appends all other enabled and active colliders whose spheres overlap that of `a`. If `a` is on the layer
  // "Float", only colliders on "Wall" count.
  void QueryRegion(const VTColliderProxy& a, std::vector<engine::Ref<VTColliderProxy>>& proxyList) const;
  // Finds the first collider in world order, not the nearest, that is static, enabled, on the layer, and
  // whose first shape is a box that the ray hits below maxDistance; 0 sets no limit. Without a hit the
  // results mean nothing. `o` is passed by value, as callers may use the same variable for `o` and `p`.
  bool Raycast(LVector3 o, LVector3 d, LVector3& p, LFloat& t, int32_t& id, LFloat maxDistance,
               int32_t layerID) const;

  void DumpBuffer(std::string& sb);

 private:
  friend class VTColliderProxy;

  struct Slot {
    int32_t id;
    engine::Ref<VTColliderProxy> proxy;
  };

  // Called by colliders when something about them has changed.
  void Touch(const VTColliderProxy& proxy);
  void ShapesChanged(VTColliderProxy& proxy);

  VTColliderProxy* At(int32_t slot) const { return slots_[static_cast<size_t>(slot)].proxy.Get(); }
  bool Holds(const VTColliderProxy& proxy) const;
  void Put(int32_t slot, VTColliderProxy& proxy);
  void DropEmptySlots();
  void RefreshScenery() const;

  void CollectMoved();
  // False if the slot needs no update until the next `Touch`.
  bool Refresh(int32_t slot);
  void FindContacts(int32_t mover);
  void OnCollision(VTColliderProxy& a, VTColliderProxy& b);
  void TestOldPairs();
  static void LookAgainOnceOn(VTColliderProxy& proxy);
  // Whether two colliders that touched in the tick `found` still do.
  static bool StillTouch(const VTColliderProxy& a, const VTColliderProxy& b, int32_t found);
  void NotifyCollisionEvent(VTColliderProxy& a, VTColliderProxy& b, ECollisionEvent type);

  // Colliders as added or last sorted, with ascending ids. Removed ones leave empty slots.
  std::vector<Slot> slots_;
  size_t cleanUpAt_ = 64;  // above this number of slots, the empty ones are dropped
  SphereIndex spheres_;
  // A bit for each slot to update in the next tick.
  std::vector<uint64_t> touched_;
  int32_t maxID_ = 0;

  // `scenery_` finds static colliders for rays. `stale_` has a bit for each slot that it must update before
  // the next ray.
  mutable SceneryIndex scenery_;
  mutable std::vector<uint64_t> stale_;
  mutable bool anyStale_ = false;

  // Contacts as (id of the mover << 32) + id of the other, in the order reported; `found_` holds the tick in
  // which each was found last.
  std::vector<int64_t> curPairs_, prePairs_;
  SlotTable<int64_t, int32_t> found_;
  int32_t tick_ = 0;

  // Slots of the colliders that moved in this tick, and the same colliders for the dump.
  std::vector<int32_t> tempList_;
  std::vector<engine::Ref<VTColliderProxy>> moveList_;
};

}  // namespace Lockstep::Collision
