/*
 * Feeds the loaded scenes' colliders to the collision system. AddColliders collects, filters and
 * sorts them, then passes each one to AddCollider, which initialises it before the system receives
 * it.
 */
#include "collision/VTPhysicsManager.h"

#include <algorithm>

#include "core/OnlyShown.h"
#include "engine/Guard.h"

namespace collision {

VTPhysicsManager& VTPhysicsManager::New() {
  static VTPhysicsManager only;
  instance = &only;
  return only;
}

void VTPhysicsManager::AddColliders(const Filter& isWanted) {
  auto colliders = engine::Service<engine::World>().FindComponents<VTColliderProxy>();
  if (isWanted)
    std::erase_if(colliders, [&](const VTColliderProxy* collider) { return !isWanted(*collider); });
  // Fixes the order of registration; only colliders that compare equal keep the order in which
  // they were found.
  std::stable_sort(colliders.begin(), colliders.end(), [](const auto* x, const auto* y) {
    return Lockstep::Collision::VTColliderComparer::Compare(*x, *y) < 0;
  });
  for (VTColliderProxy* const collider : colliders) {
    // A collider without VTTransform throws; the others must still be added.
    engine::Guard(*collider, [&] { AddCollider(*collider); });
    // Outside the guarded call, so colliders that AddCollider skips get it too.
    collider->KeepLayer();
  }
}

void VTPhysicsManager::AddCollider(VTColliderProxy& collider) {
  if (core::OnlyShown::Covers(collider)) return;
  collider.DoInit();
  collisionSystem.AddCollider(collider);
}

}  // namespace collision
