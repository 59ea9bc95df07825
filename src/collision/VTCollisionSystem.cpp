/*
 * Runs the contact pass and the queries over numbered slots, which the two indexes and the bit
 * sets share. Colliders report changes through Touch and ShapesChanged; a tick visits just the
 * slots marked there, lets those colliders follow their transforms and collects the movers.
 * FindContacts searches around each mover, then TestOldPairs settles the earlier contacts that no
 * mover has found again. Listeners run inside these loops and may change the world, so the loops
 * keep slot numbers and ids and look the colliders up again. The index for rays is updated only
 * when a ray is cast.
 */
#include "collision/VTCollisionSystem.h"

#include <algorithm>
#include <bit>

#include "collision/Intersections.h"
#include "engine/Guard.h"
#include "engine/Layers.h"

namespace Lockstep::Collision {
namespace {

// Only boxes stop rays; for other shapes this returns false and leaves t and p unchanged.
bool IntersectRay(const LVector3& o, const LVector3& d, const BaseShape& shape, LFloat& t, LVector3& p) {
  if (shape.ColType() == EColType::OBB) {
    return Utils::IntersectRayOBB(o, d, static_cast<const OBB&>(shape), t, p);
  }
  return shape.ColType() == EColType::AABB &&
         Utils::IntersectRayAABB(o, d, static_cast<const AABB&>(shape), t, p);
}

}  // namespace

// ---- Colliders

bool VTCollisionSystem::Holds(const VTColliderProxy& proxy) const {
  // While slots are being dropped or sorted, a stored slot number can be outdated, so compare the
  // entry itself too.
  return proxy.system_ == this && static_cast<size_t>(proxy.slot_) < slots_.size() &&
         At(proxy.slot_) == &proxy;
}

void VTCollisionSystem::Put(int32_t slot, VTColliderProxy& proxy) {
  proxy.system_ = this;
  proxy.slot_ = slot;
  touched_.resize(slots_.size() / 64 + 1);
  stale_.resize(touched_.size());
  ShapesChanged(proxy);
}

void VTCollisionSystem::AddCollider(VTColliderProxy& collider) {
  if (Holds(collider)) return;
  if (collider.system_) collider.system_->RemoveCollider(collider);
  collider.id_ = maxID_++;
  slots_.push_back({collider.id_, &collider});
  Put(static_cast<int32_t>(slots_.size()) - 1, collider);
}

void VTCollisionSystem::RemoveCollider(VTColliderProxy& collider) {
  if (!Holds(collider)) return;
  // Keep the slot, as erasing it would shift the numbers that tempList_, the indexes and the bit
  // sets use. GetCollider now returns null for this id, which makes TestOldPairs forget its
  // contacts.
  slots_[static_cast<size_t>(collider.slot_)].proxy = nullptr;
  spheres_.Remove(collider.slot_);
  collider.system_ = nullptr;
}

VTColliderProxy* VTCollisionSystem::GetCollider(int32_t id) const {
  // Until colliders are removed, slots and ids increase together: try the slot that follows from the id
  // first.
  const size_t guess = slots_.empty() ? 0 : static_cast<size_t>(id - slots_[0].id);
  // With ids 3, 4 and 5, id 5 leads to slot 2. Once 4 has been dropped, slot 2 doesn't exist and
  // the search below finds the id. An id below the first one becomes a huge guess and fails the
  // range check.
  if (guess < slots_.size() && slots_[guess].id == id) return slots_[guess].proxy.Get();
  const auto found = std::lower_bound(slots_.begin(), slots_.end(), id,
                                      [](const Slot& slot, int32_t wanted) { return slot.id < wanted; });
  return found != slots_.end() && found->id == id ? found->proxy.Get() : nullptr;
}

int32_t VTCollisionSystem::Count() const {
  return static_cast<int32_t>(
      std::count_if(slots_.begin(), slots_.end(), [](const Slot& slot) { return bool(slot.proxy); }));
}

// Slot numbers change here, so everything indexed by slot is rebuilt through Put, while ids stay.
// With 100 colliders left, the next cleanup waits until there are more than 264 slots.
void VTCollisionSystem::DropEmptySlots() {
  std::erase_if(slots_, [](const Slot& slot) { return !slot.proxy; });
  cleanUpAt_ = slots_.size() * 2 + 64;
  spheres_.Clear();
  touched_.clear();
  scenery_.Clear();
  stale_.clear();
  for (size_t slot = 0; slot < slots_.size(); ++slot) Put(static_cast<int32_t>(slot), *slots_[slot].proxy);
}

// Empty slots must go first, as the comparison dereferences both proxies. Colliders with equal
// names keep their present order.
void VTCollisionSystem::SortColliders(const VTColliderComparer& colliderComparer) {
  DropEmptySlots();
  std::stable_sort(slots_.begin(), slots_.end(), [&](const Slot& a, const Slot& b) {
    return colliderComparer.Compare(*a.proxy, *b.proxy) < 0;
  });
  maxID_ = 0;
  for (Slot& slot : slots_) {
    slot.id = slot.proxy->id_ = maxID_;
    Put(maxID_++, *slot.proxy);
  }
  tempList_.clear();
}

void VTCollisionSystem::Clear() {
  for (const Slot& slot : slots_) {
    if (slot.proxy) slot.proxy->system_ = nullptr;
  }
  slots_.clear();
  spheres_.Clear();
  touched_.clear();
  scenery_.Clear();
  stale_.clear();
  curPairs_.clear();
  prePairs_.clear();
  found_.Clear();
  tempList_.clear();
  moveList_.clear();
}

// Slot 70 is bit 6 of word 1. Static colliders are also marked for RefreshScenery.
void VTCollisionSystem::Touch(const VTColliderProxy& proxy) {
  if (!Holds(proxy)) return;
  const size_t slot = static_cast<size_t>(proxy.slot_);
  touched_[slot / 64] |= uint64_t{1} << (slot % 64);
  if (!proxy.isStatic_) return;
  stale_[slot / 64] |= uint64_t{1} << (slot % 64);
  anyStale_ = true;
}

void VTCollisionSystem::ShapesChanged(VTColliderProxy& proxy) {
  if (!Holds(proxy)) return;
  proxy.changed_ = tick_;
  spheres_.Set(proxy.slot_, proxy.boundSphere_);
  Touch(proxy);
}

// ---- The tick

void VTCollisionSystem::DoUpdate() {
  // Do this before the pass collects slot numbers, which a cleanup would make invalid.
  if (slots_.size() > cleanUpAt_) DropEmptySlots();
  ++tick_;
  CollectMoved();
  std::swap(curPairs_, prePairs_);
  curPairs_.clear();
  for (size_t i = 0; i < tempList_.size(); ++i) FindContacts(tempList_[i]);
  // Leaves the contacts that no mover has found in this tick. Find isn't checked for null, because
  // a key in the pair lists has an entry in found_.
  std::erase_if(prePairs_, [&](int64_t key) { return *found_.Find(key) == tick_; });
  TestOldPairs();
}

void VTCollisionSystem::CollectMoved() {
  tempList_.clear();
  moveList_.clear();
  for (size_t word = 0; word < touched_.size(); ++word) {
    for (uint64_t rest = touched_[word]; rest != 0; rest &= rest - 1) {
      const int bit = std::countr_zero(rest);
      // Decide about the bit after Refresh, as a collider that moves its shapes there sets it
      // again.
      if (!Refresh(static_cast<int32_t>(word * 64) + bit)) touched_[word] &= ~(uint64_t{1} << bit);
    }
  }
}

// A collider that moved while disabled keeps its mark and stays due, so it becomes a mover once it
// is enabled.
bool VTCollisionSystem::Refresh(int32_t slot) {
  VTColliderProxy* const proxy = At(slot);
  if (!proxy || proxy->isStatic_) return false;
  proxy->DoUpdate();
  if (proxy->isMoved_ && proxy->IsEnabledAndActive()) {
    proxy->isMoved_ = false;
    tempList_.push_back(slot);
    moveList_.emplace_back(proxy);
  }
  return proxy->IsDue();
}

void VTCollisionSystem::FindContacts(int32_t mover) {
  VTColliderProxy* const a = At(mover);
  if (!a) return;
  // A listener may have marked it again since CollectMoved; the search below already uses its
  // present sphere and shapes.
  a->isMoved_ = false;
  SphereIndex::Walk near(spheres_, a->boundSphere_);
  for (int32_t slot = near.Next(); slot >= 0; slot = near.Next()) {
    VTColliderProxy* const b = At(slot);
    if (!b || b == a) continue;
    if (!b->IsEnabledAndActive() || !a->IsEnabledAndActive()) {
      LookAgainOnceOn(*a);
      LookAgainOnceOn(*b);
      continue;
    }
    // After Clear there are no slots left, so the check below must look at tempList_ before it
    // calls At.
    OnCollision(*a, *b);
    // A listener may have ended the search or removed the mover.
    if (tempList_.empty() || At(mover) != a) return;
  }
}

void VTCollisionSystem::LookAgainOnceOn(VTColliderProxy& proxy) {
  if (!proxy.isStatic_ && !proxy.IsEnabledAndActive()) proxy.IsMoved(true);
}

void VTCollisionSystem::OnCollision(VTColliderProxy& a, VTColliderProxy& b) {
  if (!VTColliderProxy::TestShapeWithShapeEx(a, b)) return;
  // The order of the ids counts: mover 2 touching 5 and mover 5 touching 2 are separate contacts,
  // each with its own Enter.
  const int64_t key = PairKey(a.ID(), b.ID());
  curPairs_.push_back(key);
  int32_t* const before = found_.Find(key);
  if (before) {
    *before = tick_;
  } else {
    found_.Add(key, tick_);
  }
  NotifyCollisionEvent(a, b, before ? ECollisionEvent::Stay : ECollisionEvent::Enter);
}

void VTCollisionSystem::TestOldPairs() {
  for (size_t i = 0; i < prePairs_.size(); ++i) {
    const int64_t key = prePairs_[i];
    VTColliderProxy* const a = GetCollider(FirstOf(key));
    VTColliderProxy* const b = GetCollider(SecondOf(key));
    int32_t& found = *found_.Find(key);
    const bool touching = a && b && StillTouch(*a, *b, found);
    if (touching) {
      curPairs_.push_back(key);
      found = tick_;
    } else {
      // Without an entry, the next touch counts as Enter. Finish such changes before the event, as
      // a listener may call Clear.
      found_.Remove(key);
    }
    if (!a || !b) continue;
    if (!touching) {
      LookAgainOnceOn(*a);
      LookAgainOnceOn(*b);
    }
    NotifyCollisionEvent(*a, *b, touching ? ECollisionEvent::Stay : ECollisionEvent::Exit);
  }
}

// A change in the same tick as the contact may have come after its test, hence the strict
// comparison. For a contact found in tick 7, a change in tick 6 needs no new test, but one in tick
// 7 does.
bool VTCollisionSystem::StillTouch(const VTColliderProxy& a, const VTColliderProxy& b, int32_t found) {
  // If neither collider has changed since their contact was found, the shapes need no new test.
  if (a.changed_ < found && b.changed_ < found) return a.CanTouch() && b.CanTouch();
  return VTColliderProxy::TestShapeWithShapeEx(a, b);
}

void VTCollisionSystem::NotifyCollisionEvent(VTColliderProxy& a, VTColliderProxy& b, ECollisionEvent type) {
  if (funcGlobalOnTriggerEvent) engine::Guard(a, [&] { funcGlobalOnTriggerEvent(a, b, type); });
  // Each call may destroy both colliders.
  const auto notify = [type](VTColliderProxy& self, VTColliderProxy& other) {
    if (self.isStatic_ || self.OnTriggerEvent.Empty() || !self.IsAlive() || !other.IsAlive()) return;
    engine::Guard(self, [&] { self.OnTriggerEvent(other, type); });
  };
  // The mover hears of the contact first. If its listener destroys either collider, the second
  // call does nothing.
  notify(a, b);
  notify(b, a);
}

// ---- Queries

void VTCollisionSystem::QueryRegion(const VTColliderProxy& a,
                                    std::vector<engine::Ref<VTColliderProxy>>& proxyList) const {
  const bool wallsOnly = a.Layer() == engine::Layers::Find("Float");
  const int32_t wall = engine::Layers::Find("Wall");
  // Compares spheres only, as last placed, so the shapes of a collider found here needn't touch.
  SphereIndex::Walk near(spheres_, a.boundSphere_);
  for (int32_t slot = near.Next(); slot >= 0; slot = near.Next()) {
    VTColliderProxy* const other = At(slot);
    if (!other || other->id_ == a.id_ || !other->IsEnabledAndActive()) continue;
    if (!wallsOnly || other->Layer() == wall) proxyList.emplace_back(other);
  }
}

void VTCollisionSystem::RefreshScenery() const {
  // Many changes between two rays cost one update, and without changes a ray skips the scan.
  if (!std::exchange(anyStale_, false)) return;
  for (size_t word = 0; word < stale_.size(); ++word) {
    for (uint64_t rest = std::exchange(stale_[word], 0); rest != 0; rest &= rest - 1) {
      const auto slot = static_cast<int32_t>(word * 64) + std::countr_zero(rest);
      const VTColliderProxy* const proxy = At(slot);
      if (proxy) scenery_.Set(slot, FirstShape(proxy->allCollider_));
    }
  }
}

bool VTCollisionSystem::Raycast(LVector3 o, LVector3 d, LVector3& p, LFloat& t, int32_t& id,
                                LFloat maxDistance, int32_t layerID) const {
  t = LFloat::zero;
  id = -1;
  p = LVector3::zero;
  RefreshScenery();
  SceneryIndex::Ray ray(scenery_, o, d, maxDistance);
  for (int32_t slot = ray.Next(); slot >= 0; slot = ray.Next()) {
    const VTColliderProxy* const proxy = At(slot);
    // The index may still hold colliders that were removed or are no longer static. Unlike
    // contacts, rays ignore isCarried and the object's active flag.
    if (!proxy || !proxy->isStatic_ || !proxy->IsEnabled() || proxy->Layer() != layerID) continue;
    const BaseShape* const shape = proxy->Collider();
    if (!shape || !IntersectRay(o, d, *shape, t, p)) continue;
    // A hit at or beyond the limit doesn't end the search, though it has already overwritten t, p
    // and id. With maxDistance 10, a hit at 10 is passed over.
    id = proxy->id_;
    if (t < maxDistance || maxDistance == LFloat::zero) return true;
  }
  return false;
}

}  // namespace Lockstep::Collision
