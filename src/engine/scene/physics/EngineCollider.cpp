/*
 * Describes the collider types, each on top of the fields of their common base, and searches a
 * tree of objects for a collider. The search calls itself for each child it accepts and stops at
 * the first find.
 */
#include "engine/scene/physics/EngineCollider.h"

#include "engine/SceneObject.h"

namespace engine {

void EngineCollider::Describe(TypeBuilder<EngineCollider>& type) {
  type.Base<Component>().Fields<&EngineCollider::isTrigger>();
  type.Properties<&EngineCollider::isTrigger>();
}

void BoxCollider::Describe(TypeBuilder<BoxCollider>& type) {
  using Self = BoxCollider;
  type.In("Engine").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::size>();
  type.Properties<&Self::center, &Self::size>();
}

void SphereCollider::Describe(TypeBuilder<SphereCollider>& type) {
  using Self = SphereCollider;
  type.In("Engine").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::radius>();
  type.Properties<&Self::center, &Self::radius>();
}

void DescribeType(TypeBuilder<CapsuleCollider::Axis>& type) {
  type.Name("Engine.Axis");
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& type) {
  using Self = CapsuleCollider;
  Registry::Add<Axis>();
  type.In("Engine").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::radius, &Self::height, &Self::direction>();
  // The direction is described as a field only, unlike the three other values.
  type.Properties<&Self::center, &Self::radius, &Self::height>();
}

void MeshCollider::Describe(TypeBuilder<MeshCollider>& type) {
  Registry::Add<Mesh>();
  type.In("Engine").Base<EngineCollider>();
  type.Fields<&MeshCollider::sharedMesh, &MeshCollider::convex>();
}

// Nothing in a template counts as active in the hierarchy, so each child is asked whether it is active
// itself.
const EngineCollider* FindCollider(const SceneObject& object, bool (*isOwn)(const Transform& child)) {
  // A collider on the object itself wins over those below. Neither the active state nor `isOwn` is
  // tested for the object that the search starts from.
  if (const auto* const own = object.GetComponent<EngineCollider>()) return own;
  for (const Transform* const child : object.GetTransform().GetChildren()) {
    // Skipping a child also skips everything below it.
    if (!child->GetSceneObject().IsActiveSelf() || (isOwn && !isOwn(*child))) continue;
    // Searches all levels below one child before the next child, so a deep collider under the
    // first child beats one directly on the second.
    if (const EngineCollider* const found = FindCollider(child->GetSceneObject(), isOwn)) return found;
  }
  return nullptr;
}

}  // namespace engine
