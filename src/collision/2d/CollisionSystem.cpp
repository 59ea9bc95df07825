/*
 * Finds contacts in two stages: a layer's quadtree yields the ids of colliders with overlapping
 * bounds, then CollisionHelper tests the shapes. A pass collects the moved colliders, updates the
 * trees, searches around them and finally retests the pairs of the last pass that were not found
 * again. Two pair sets swap roles between passes, which tells Enter, Stay and Exit apart.
 * Listeners may change the world in the middle of a pass, so ids are kept and looked up again
 * before use.
 */
#include "collision/2d/CollisionSystem.h"

#include "collision/2d/CollisionHelper.h"
#include "core/Logging.h"

namespace Lockstep::Collision2D {

using Logging::Debug;

void CollisionSystem::DoStart(std::vector<std::vector<int32_t>> interestingMasks) {
  interestingMasks_ = std::move(interestingMasks);
  boundsTrees_.reserve(interestingMasks_.size());
  for (size_t layer = 0; layer < interestingMasks_.size(); ++layer) {
    // A list's index is its layer number. The trees share one size and centre, the latter from the
    // x and z of `pos`.
    boundsTrees_.emplace_back(worldSize, Math::LMathExtension::ToLVector2XZ(pos), minNodeSize, loosenessval);
  }
}

void CollisionSystem::AddCollider(const ProxyPtr& collider) {
  if (collider->IsInWorld()) {
    Debug::LogError("The collider {0} is in a world already", collider->Id);
    return;
  }
  TreeOf(collider->LayerType).Add(*collider, collider->GetBounds());
  id2Proxy_.Add(collider->Id, collider);
}

void CollisionSystem::RemoveCollider(ColliderProxy& collider) {
  // Also compares the address, so a collider that this world doesn't hold is left alone.
  if (GetCollider(collider.Id) != &collider) return;
  // The tree goes first: the table may hold the last owner, after which `collider` would be gone.
  TreeOf(collider.LayerType).Remove(collider);
  id2Proxy_.Remove(collider.Id);
}

ColliderProxy* CollisionSystem::GetCollider(int32_t id) {
  const ProxyPtr* const found = id2Proxy_.Find(id);
  return found ? found->get() : nullptr;
}

const BoundsQuadTree* CollisionSystem::GetBoundTree(int32_t layer) const {
  const auto index = static_cast<size_t>(layer);
  // A negative layer turns into a huge index and gives null as well.
  return index < boundsTrees_.size() ? &boundsTrees_[index] : nullptr;
}

// ---- The pass

void CollisionSystem::DoUpdate() {
  CollectMoved();
  std::swap(curPairs_, prePairs_);
  curPairs_.Clear();
  // Update the trees for all moved colliders before any search, or an early search could miss a
  // collider at its new place.
  for (const int32_t id : tempLst_) {
    ColliderProxy& proxy = *GetCollider(id);
    TreeOf(proxy.LayerType).UpdateObj(proxy, proxy.GetBounds());
  }
  for (const int32_t id : tempLst_) {
    // A listener may have removed this collider since the list was made.
    if (const ProxyPtr* const found = id2Proxy_.Find(id)) FindContacts(ProxyPtr(*found));
  }
  TestOldPairs();
}

void CollisionSystem::CollectMoved() {
  tempLst_.clear();
  for (int32_t slot = 0; slot < id2Proxy_.SlotCount(); ++slot) {
    const auto* const entry = id2Proxy_.At(slot);
    if (!entry || entry->value->IsStatic) continue;
    ColliderProxy& proxy = *entry->value;
    proxy.DoUpdate();
    if (proxy.IsMoved) tempLst_.push_back(proxy.Id);
  }
}

template <class F>
void CollisionSystem::ForEachNear(int32_t layer, const LRect& region, F&& visit) {
  // Moved out of `near_`, as `visit` may start another search.
  std::vector<int32_t> near = std::move(near_);
  near.clear();
  TreeOf(layer).GetColliding(near, region);
  for (const int32_t id : near) {
    const ProxyPtr* const found = id2Proxy_.Find(id);
    // Copied to keep the proxy alive during the call.
    if (found) visit(*ProxyPtr(*found));
  }
  // Hands the buffer back; a nested search has used its own.
  near_ = std::move(near);
}

void CollisionSystem::FindContacts(const ProxyPtr& a) {
  // Cleared before listeners run, so that a move of `a` made by one of them counts in the next
  // pass.
  a->IsMoved = false;
  const LRect bounds = a->GetBounds();
  for (const int32_t layer : interestingMasks_.at(static_cast<size_t>(a->LayerType))) {
    if (layer == a->LayerType) continue;
    ForEachNear(layer, bounds, [&](ColliderProxy& b) {
      // A listener may have removed `a` after an earlier contact.
      if (a->IsInWorld()) OnQuadTreeCollision(*a, b);
    });
  }
}

void CollisionSystem::OnQuadTreeCollision(ColliderProxy& a, ColliderProxy& b) {
  // The key depends on the order: ids 1 and 2 give 4294967298, ids 2 and 1 give 8589934593.
  const int64_t key = Collision::PairKey(a.Id, b.Id);
  if (curPairs_.Contains(key) ||
      !CollisionHelper::CheckCollision(*a.Prefab, *a.Transform2D, *b.Prefab, *b.Transform2D)) {
    return;
  }
  curPairs_.Add(key, {});
  NotifyCollisionEvent(a, b, prePairs_.Contains(key) ? ECollisionEvent::Stay : ECollisionEvent::Enter);
}

// Covers pairs that no search found, such as two colliders at rest. Still touching, they get Stay
// and go back into the current set, so that the next pass tests them again. A pair that has parted
// gets Exit and is forgotten.
void CollisionSystem::TestOldPairs() {
  for (int32_t slot = 0; slot < prePairs_.SlotCount(); ++slot) {
    const int64_t key = prePairs_.At(slot)->key;
    if (curPairs_.Contains(key)) continue;
    const ProxyPtr* const first = id2Proxy_.Find(Collision::FirstOf(key));
    const ProxyPtr* const second = id2Proxy_.Find(Collision::SecondOf(key));
    if (!first || !second) continue;
    const ProxyPtr a = *first;
    const ProxyPtr b = *second;
    const bool touching =
        CollisionHelper::CheckCollision(*a->Prefab, *a->Transform2D, *b->Prefab, *b->Transform2D);
    if (touching) curPairs_.Add(key, {});
    NotifyCollisionEvent(*a, *b, touching ? ECollisionEvent::Stay : ECollisionEvent::Exit);
  }
}

void CollisionSystem::NotifyCollisionEvent(ColliderProxy& a, ColliderProxy& b, ECollisionEvent type) {
  // Guards the calls one by one, so that a failing listener doesn't keep the others from being
  // told.
  const auto guard = [](auto&& call) {
    try {
      call();
    } catch (const std::exception& error) {
      Debug::LogError(error);
    }
  };
  if (funcGlobalOnTriggerEvent) guard([&] { funcGlobalOnTriggerEvent(a, b, type); });
  if (!a.IsStatic) guard([&] { a.OnTriggerEvent(b, type); });
  if (!b.IsStatic) guard([&] { b.OnTriggerEvent(a, type); });
}

void CollisionSystem::TriggerEvent(ColliderProxy& a, ColliderProxy& other, ECollisionEvent type) {
  switch (type) {
    case ECollisionEvent::Enter:
      return a.OnLPTriggerEnter(other);
    case ECollisionEvent::Stay:
      return a.OnLPTriggerStay(other);
    case ECollisionEvent::Exit:
      return a.OnLPTriggerExit(other);
  }
}

// ---- Queries

bool CollisionSystem::Raycast(int32_t layerType, const Ray2D& checkRay, LFloat& t, int32_t& id,
                              LFloat maxDistance) const {
  return boundsTrees_.at(static_cast<size_t>(layerType)).Raycast(checkRay, maxDistance, t, id);
}

void CollisionSystem::QueryRegion(int32_t layerType, LVector2 center, LVector2 size, LVector2 forward,
                                  const FuncCollision& callback) {
  Debug::TraceFormat("QueryRegion layerType:{0} pos:{1} size:{2}  forward:{3} ", layerType, center, size,
                     forward);
  // The half diagonal covers the box in any direction: half extents (3, 4) search a square
  // reaching 5 from the centre.
  const LFloat reach = size.magnitude();
  ForEachNear(layerType, LRect::CreateRect(center, {reach, reach}), [&](ColliderProxy& obj) {
    Debug::TraceFormat("ColliderProxy _CheckRegionOBB {0} trans{1} col{2}", obj.Id, *obj.Transform2D,
                       *obj.Prefab);
    if (CollisionHelper::CheckCollision(*obj.Prefab, *obj.Transform2D, center, size, forward)) callback(obj);
  });
}

void CollisionSystem::QueryRegion(int32_t layerType, LVector2 center, LFloat radius,
                                  const FuncCollision& callback) {
  Debug::TraceFormat("QueryRegion layerType:{0} pos:{1} radius:{2} ", layerType, center, radius);
  // The square's corners lie outside the circle: for radius 2, a tiny collider at (1.9, 1.9) is
  // found but is about 2.7 away, so the shape test drops it.
  ForEachNear(layerType, LRect::CreateRect(center, {radius, radius}), [&](ColliderProxy& obj) {
    Debug::TraceFormat("ColliderProxy _CheckRegionCircle {0} trans{1} col{2}", obj.Id, *obj.Transform2D,
                       *obj.Prefab);
    if (CollisionHelper::CheckCollision(*obj.Prefab, *obj.Transform2D, center, radius)) callback(obj);
  });
}

}  // namespace Lockstep::Collision2D
