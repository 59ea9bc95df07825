/*
 * Answers ray casts by asking the current physics world and ordering its hits. Both forms of
 * Raycast build on RaycastAll, so without a physics world they find nothing.
 */
#include "engine/scene/physics/Physics.h"

#include <algorithm>

namespace engine {

void TriggerListener::Describe(TypeBuilder<TriggerListener>& type) {
  type.In("Engine");
}

void ClickListener::Describe(TypeBuilder<ClickListener>& type) {
  type.In("Engine");
}

std::vector<RaycastHit> Physics::RaycastAll(const Ray& ray, float length, LayerMask layers) {
  if (!PhysicsWorld::current) return {};
  std::vector<RaycastHit> hits = PhysicsWorld::current->Cast(ray, length, layers);
  // Hits at equal distance keep the order in which the physics world returned them.
  std::ranges::stable_sort(hits, {}, &RaycastHit::distance);
  return hits;
}

std::optional<RaycastHit> Physics::Raycast(const Ray& ray, float length, LayerMask layers) {
  const std::vector<RaycastHit> hits = RaycastAll(ray, length, layers);
  return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::optional<RaycastHit> Physics::Raycast(const EngineCollider& collider, const Ray& ray, float length) {
  for (const RaycastHit& hit : RaycastAll(ray, length)) {
    // Other colliders in front don't block the ray here.
    if (hit.collider == &collider) return hit;
  }
  return {};
}

}  // namespace engine
