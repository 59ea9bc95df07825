#include "battle/room/SwitchedColliders.h"

#include "collision/VTPhysicsManager.h"
#include "engine/Guard.h"
#include "engine/ObjectPool.h"

namespace battle {

void SwitchedColliders::Follow(engine::SceneObject& object) {
  Update(object);
  switched_.emplace_back(&object);
}

void SwitchedColliders::FollowLate() {
  for (const auto& object : std::exchange(switched_, {})) {
    if (object) Update(*object);
  }
}

void SwitchedColliders::Update(const engine::SceneObject& root) {
  auto& world = collision::VTPhysicsManager::New();
  for (const auto& collider : Collect<VTColliderProxy>(root)) {
    // Skip fighters and pickups, which add and remove their own colliders.
    const engine::SceneObject& object = collider->GetSceneObject();
    if (object.GetComponentInParent<engine::ObjectPool>(true) ||
        object.GetComponentInParent<GameplayObject>(true)) {
      continue;
    }
    const bool isThere = world.collisionSystem.GetCollider(collider->ID()) == collider.Get();
    if (TakesPart(object)) {
      if (std::erase(closedAreas_, collider) > 0) collider->SetEnabled(true);
      if (isThere) continue;
      engine::Guard(*collider, [&] { world.AddCollider(*collider); });
      collider->KeepLayer();
    } else if (!isThere || root.IsActiveInHierarchy()) {
      // Leave the colliders of inactive objects in an active group: scripts may have hidden such an object on
      // this device alone.
      continue;
    } else if (collider->IsStatic()) {
      world.RemoveCollider(*collider);
    } else if (collider->IsEnabled()) {
      // Disable a trigger area instead of removing it, so that those inside are told that they left.
      collider->SetEnabled(false);
      closedAreas_.push_back(collider);
    }
  }
}

}  // namespace battle
