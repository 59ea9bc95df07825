// The collision world of a battle: its colliders in an order that is the same on every client, their contacts
// once a tick, rays and region queries in between.
//
// Everything goes by world order, the order in which colliders were added or last sorted. A tick reports
//   - for each collider that moved, in world order, its contacts with all others in world order: Enter, or
//     Stay when it was reported in the tick before;
//   - then the other contacts of the tick before, in the order they were reported: Stay or Exit.
// Two colliders that both moved report their contact twice, each of them once as the first.
//
// Listeners may do anything to the world, and each of these shows from the next pair on:
//   - a collider that is added takes the last place; the movers still to come meet it, and it counts as moved
//     itself from the next tick on;
//   - one that is removed leaves its place empty: nobody else moves up, it reports nothing more, and its
//     contacts end without an Exit. Added again it is a new one, with a new id;
//   - a destroyed one counts as removed, whether or not anybody removes it;
//   - enabled and active flags, poses and sizes are read anew for each pair. Layers matter to queries only;
//   - one that is off meets nobody. If that cost it a contact, it counts as moved as soon as it is on again;
//   - Clear and SortColliders end the search for contacts.
// An error in a listener is logged and ends that one call.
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
  // The first collider in world order, not the nearest, that is static, on the layer, and whose first shape
  // is a box that the ray hits below maxDistance; 0 sets no limit. Without a hit the results mean nothing.
  // By value, since callers may move a point onto what lies below it: `p` is also `o` then.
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

  // In world order, with ascending ids. Slots of removed colliders are dropped when there are many.
  std::vector<Slot> slots_;
  size_t mostSlots_ = 64;
  SphereIndex spheres_;
  // A bit for each slot to update in the next tick.
  std::vector<uint64_t> touched_;
  int32_t maxID_ = 0;

  // Index of the static colliders for rays, updated by the next ray; and a bit for each slot that has changed
  // since.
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
