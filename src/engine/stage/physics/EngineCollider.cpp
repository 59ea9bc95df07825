/*
 * Describes the colliders and measures how wide an object is by its collider. What all colliders
 * share is described once in the base, and each concrete type adds its own name and shape.
 */
#include "engine/stage/physics/EngineCollider.h"

#include "engine/SceneObject.h"

namespace engine {

void EngineCollider::Describe(TypeBuilder<EngineCollider>& type) {
  type.Base<Component>().Fields<&EngineCollider::isTrigger>();
  type.Properties<&EngineCollider::isTrigger>();
}

void BoxCollider::Describe(TypeBuilder<BoxCollider>& type) {
  using Self = BoxCollider;
  type.Name("Engine.BoxCollider").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::size>();
  type.Properties<&Self::center, &Self::size>();
}

void SphereCollider::Describe(TypeBuilder<SphereCollider>& type) {
  using Self = SphereCollider;
  type.Name("Engine.SphereCollider").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::radius>();
  type.Properties<&Self::center, &Self::radius>();
}

void DescribeType(TypeBuilder<CapsuleCollider::Axis>& type) {
  type.Name("Engine.Axis");
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& type) {
  using Self = CapsuleCollider;
  // `direction` is of this enum, so it is added along with the capsule.
  Registry::Add<Axis>();
  type.Name("Engine.CapsuleCollider").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::radius, &Self::height, &Self::direction>();
  type.Properties<&Self::center, &Self::radius, &Self::height>();
}

void MeshCollider::Describe(TypeBuilder<MeshCollider>& type) {
  Registry::Add<Mesh>();
  type.Name("Engine.MeshCollider").Base<EngineCollider>();
  type.Fields<&MeshCollider::sharedMesh, &MeshCollider::convex>();
}

// Takes a collider found on the object or below it, and 0 when there is none. Only the x scale of
// the collider's own transform counts, not that of its parents: a reach of 0.5 at scale 2 gives 1.
float GetColliderRadius(const SceneObject& object) {
  const auto* const collider = object.GetComponentInChildren<EngineCollider>(true);
  return collider ? collider->GetReach() * collider->GetTransform().GetLocalScale().x : 0;
}

}  // namespace engine
