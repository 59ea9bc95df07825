// A simple collision world that compares each collider with all others. Tests use it to check the events of
// VTCollisionSystem and their order.
#pragma once

#include <algorithm>

#include "collision/Intersections.h"
#include "collision/Overlaps.h"
#include "collision/VTCollisionSystem.h"
#include "engine/Guard.h"
#include "engine/Layers.h"

namespace Lockstep::Collision {

// Ids and positions are different things here: pairs_ and oldPairs_ hold ids, moved_ holds
// positions in list_. They agree after SortColliders and part again when Compact closes a gap: if
// 0, 1 and 2 lose 1, id 2 stands at position 1.
class PlainCollisionSystem {
 public:
  VTCollisionSystem::GlobalTriggerEvent funcGlobalOnTriggerEvent;

  void AddCollider(VTColliderProxy& collider) {
    if (Find(collider)) return;
    list_.push_back({nextId_++, &collider});
  }
  // Only empties the entry, since listeners may call this in the middle of DoUpdate, while moved_
  // and the running loops still rely on the positions in list_. Compact drops it later.
  void RemoveCollider(VTColliderProxy& collider) {
    if (Entry* const entry = Find(collider)) entry->proxy = nullptr;
  }
  // Compact must come first, because the comparer dereferences the proxies. The new order makes
  // the positions in moved_ meaningless, so they are dropped.
  void SortColliders(const VTColliderComparer& comparer) {
    Compact();
    std::stable_sort(list_.begin(), list_.end(), [&](const Entry& a, const Entry& b) {
      return comparer.Compare(*a.proxy, *b.proxy) < 0;
    });
    nextId_ = 0;
    for (Entry& entry : list_) entry.id = nextId_++;
    moved_.clear();
  }
  // A listener may call this during a tick: with moved_ and oldPairs_ empty, the loops of DoUpdate
  // end, even if the listener adds colliders again.
  void Clear() {
    list_.clear();
    moved_.clear();
    pairs_.clear();
    oldPairs_.clear();
  }

  // Works in three steps: update the colliders and gather the movers, compare each mover with the
  // whole list, then settle the pairs of the last tick that no mover found again. So the events of
  // movers come before those of old pairs.
  void DoUpdate() {
    Compact();
    moved_.clear();
    for (size_t i = 0; i < list_.size(); ++i) {
      VTColliderProxy& proxy = *list_[i].proxy;
      if (proxy.IsStatic()) continue;
      proxy.DoUpdate();
      // A disabled or inactive mover keeps its flag, so it is compared once it is enabled and
      // active again.
      if (!proxy.IsMoved() || !proxy.IsEnabledAndActive()) continue;
      proxy.IsMoved(false);
      moved_.push_back(i);
    }
    std::swap(pairs_, oldPairs_);
    pairs_.clear();
    for (size_t i = 0; i < moved_.size(); ++i) {
      if (list_[moved_[i]].proxy) list_[moved_[i]].proxy->IsMoved(false);
      // The size is read anew in each step, so a collider that a listener adds is still compared
      // with this mover.
      for (size_t o = 0; !moved_.empty() && o < list_.size(); ++o) Check(moved_[i], o);
    }
    for (const Key& key : pairs_) {
      const auto again = std::find(oldPairs_.begin(), oldPairs_.end(), key);
      if (again != oldPairs_.end()) oldPairs_.erase(again);
    }
    for (size_t i = 0; i < oldPairs_.size(); ++i) {
      const Key key = oldPairs_[i];
      VTColliderProxy* const a = Get(key.first);
      VTColliderProxy* const b = Get(key.second);
      // A removed collider takes its pairs with it, without an Exit.
      if (!a || !b) continue;
      const bool touching = VTColliderProxy::TestShapeWithShapeEx(*a, *b);
      if (touching) {
        pairs_.push_back(key);
      } else {
        LookAgainOnceOn(*a);
        LookAgainOnceOn(*b);
      }
      Notify(*a, *b, touching ? ECollisionEvent::Stay : ECollisionEvent::Exit);
    }
  }

  void QueryRegion(const VTColliderProxy& a, std::vector<engine::Ref<VTColliderProxy>>& found) {
    const Entry* const self = Find(a);
    const bool wallsOnly = a.Layer() == engine::Layers::Find("Float");
    for (const Entry& entry : list_) {
      if (!entry.proxy || &entry == self || !entry.proxy->IsEnabledAndActive()) continue;
      if (wallsOnly && entry.proxy->Layer() != engine::Layers::Find("Wall")) continue;
      if (Utils::TestSphereSphere(a.BoundSphere(), entry.proxy->BoundSphere())) found.push_back(entry.proxy);
    }
  }

  // The same, and `p` and `t`, as by the world.
  bool Raycast(const LVector3& o, const LVector3& d, LVector3& p, LFloat& t, int32_t& id, LFloat maxDistance,
               int32_t layer) const {
    for (const Entry& entry : list_) {
      if (!entry.proxy || !entry.proxy->IsStatic() || !entry.proxy->IsEnabled()) continue;
      if (entry.proxy->Layer() != layer) continue;
      const BaseShape* const shape = entry.proxy->Collider();
      id = entry.id;
      const bool hit =
          shape && (shape->ColType() == EColType::OBB
                        ? Utils::IntersectRayOBB(o, d, static_cast<const OBB&>(*shape), t, p)
                        : shape->ColType() == EColType::AABB &&
                              Utils::IntersectRayAABB(o, d, static_cast<const AABB&>(*shape), t, p));
      // A limit of zero means no limit, and a box at exactly maxDistance is not hit. The first hit
      // in list order wins, even if a later box is nearer.
      if (hit && (t < maxDistance || maxDistance == LFloat::zero)) return true;
    }
    return false;
  }

 private:
  using Key = std::pair<int32_t, int32_t>;
  struct Entry {
    int32_t id;
    engine::Ref<VTColliderProxy> proxy;
  };

  Entry* Find(const VTColliderProxy& proxy) {
    const auto found =
        std::find_if(list_.begin(), list_.end(), [&](const Entry& entry) { return entry.proxy == &proxy; });
    return found == list_.end() ? nullptr : &*found;
  }
  VTColliderProxy* Get(int32_t id) {
    for (const Entry& entry : list_) {
      if (entry.id == id) return entry.proxy.Get();
    }
    return nullptr;
  }
  void Compact() {
    std::erase_if(list_, [](const Entry& entry) { return !entry.proxy; });
  }

  void Check(size_t first, size_t second) {
    VTColliderProxy* const a = list_[first].proxy.Get();
    VTColliderProxy* const b = list_[second].proxy.Get();
    // The spheres come before the flags: only a disabled or inactive collider that is near the
    // other gets marked for another look.
    if (!a || !b || a == b || !Utils::TestSphereSphere(a->BoundSphere(), b->BoundSphere())) return;
    if (!a->IsEnabledAndActive() || !b->IsEnabledAndActive()) {
      LookAgainOnceOn(*a);
      LookAgainOnceOn(*b);
      return;
    }
    // The mover comes first, so two movers that touch make two pairs, such as {0, 1} and {1, 0},
    // with events of their own.
    const Key key{list_[first].id, list_[second].id};
    if (std::find(pairs_.begin(), pairs_.end(), key) != pairs_.end()) return;
    if (!VTColliderProxy::TestShapeWithShapeEx(*a, *b)) return;
    pairs_.push_back(key);
    const bool known = std::find(oldPairs_.begin(), oldPairs_.end(), key) != oldPairs_.end();
    Notify(*a, *b, known ? ECollisionEvent::Stay : ECollisionEvent::Enter);
  }

  static void LookAgainOnceOn(VTColliderProxy& proxy) {
    if (!proxy.IsStatic() && !proxy.IsEnabledAndActive()) proxy.IsMoved(true);
  }

  void Notify(VTColliderProxy& a, VTColliderProxy& b, ECollisionEvent type) {
    if (funcGlobalOnTriggerEvent) funcGlobalOnTriggerEvent(a, b, type);
    // Both are checked again before each call, since the listener before it may have destroyed
    // either one.
    if (a.IsAlive() && b.IsAlive() && !a.IsStatic()) engine::Guard(a, [&] { a.OnTriggerEvent(b, type); });
    if (a.IsAlive() && b.IsAlive() && !b.IsStatic()) engine::Guard(b, [&] { b.OnTriggerEvent(a, type); });
  }

  std::vector<Entry> list_;
  std::vector<size_t> moved_;
  std::vector<Key> pairs_, oldPairs_;
  int32_t nextId_ = 0;
};

}  // namespace Lockstep::Collision
