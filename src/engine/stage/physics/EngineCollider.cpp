#include "engine/stage/physics/EngineCollider.h"

#include "engine/SceneObject.h"

namespace engine {

void EngineCollider::Describe(TypeBuilder<EngineCollider>& type) {
  type.Name("EngineCollider").Base<Component>().Field("isTrigger", &EngineCollider::isTrigger);
  type.Property("isTrigger", &EngineCollider::isTrigger);
}

void BoxCollider::Describe(TypeBuilder<BoxCollider>& type) {
  type.Name("Engine.BoxCollider").Base<EngineCollider>();
  type.Field("center", &BoxCollider::center).Field("size", &BoxCollider::size);
  type.Property("center", &BoxCollider::center).Property("size", &BoxCollider::size);
}

void SphereCollider::Describe(TypeBuilder<SphereCollider>& type) {
  type.Name("Engine.SphereCollider").Base<EngineCollider>();
  type.Field("center", &SphereCollider::center).Field("radius", &SphereCollider::radius);
  type.Property("center", &SphereCollider::center).Property("radius", &SphereCollider::radius);
}

void DescribeType(TypeBuilder<CapsuleCollider::Axis>& type) {
  using T = CapsuleCollider::Axis;
  type.Name("Engine.Axis").Enumerator("X", T::X).Enumerator("Y", T::Y).Enumerator("Z", T::Z);
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& type) {
  using Self = CapsuleCollider;
  Registry::Add<Axis>();
  type.Name("Engine.CapsuleCollider").Base<EngineCollider>();
  type.Field("center", &Self::center).Field("radius", &Self::radius).Field("height", &Self::height);
  type.Field("direction", &Self::direction);
  type.Property("center", &Self::center).Property("radius", &Self::radius).Property("height", &Self::height);
}

void MeshCollider::Describe(TypeBuilder<MeshCollider>& type) {
  Registry::Add<Mesh>();
  type.Name("Engine.MeshCollider").Base<EngineCollider>();
  type.Field("sharedMesh", &MeshCollider::sharedMesh).Field("convex", &MeshCollider::convex);
}

float GetColliderRadius(const SceneObject& object) {
  const auto* const collider = object.GetComponentInChildren<EngineCollider>(true);
  return collider ? collider->GetReach() * collider->GetTransform().GetLocalScale().x : 0;
}

}  // namespace engine
