// Colliders for the engine's ray casts, triggers and moving bodies. The simulation has its own colliders and
// never reads these, with one exception: the collider of a template says how wide its character is.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/ActiveList.h"
#include "engine/scene/rendering/Mesh.h"

namespace engine {

class EngineCollider : public Component, public ActiveList<EngineCollider> {
 public:
  static void Describe(TypeBuilder<EngineCollider>& type);
  bool isTrigger = false;  // reports the colliders that touch it, and stops nothing
  // Size of the shape before scaling: radius of a sphere or character controller, diagonal of a box, else 0.
  virtual float GetReach() const { return 0; }

  void OnEnabled() override { Join(*this); }
  void OnDisabled() override { Leave(); }

 protected:
  EngineCollider() = default;
};

// A collider with the shape of a box.
class BoxCollider final : public EngineCollider {
 public:
  static void Describe(TypeBuilder<BoxCollider>& type);
  float GetReach() const override { return size.Length(); }
  Vector3 center;
  Vector3 size = Vector3::One();
};

// A collider with the shape of a sphere.
class SphereCollider final : public EngineCollider {
 public:
  static void Describe(TypeBuilder<SphereCollider>& type);
  float GetReach() const override { return radius; }
  Vector3 center;
  float radius = 0.5f;
};

// A collider with the shape of a capsule.
class CapsuleCollider final : public EngineCollider {
 public:
  enum class Axis : int32_t { X, Y, Z };
  static void Describe(TypeBuilder<CapsuleCollider>& type);
  Vector3 center;
  float radius = 0.5f;
  float height = 1;  // with both caps
  Axis direction = Axis::Y;
};
void DescribeType(TypeBuilder<CapsuleCollider::Axis>& type);

// A collider with the shape of a mesh.
class MeshCollider final : public EngineCollider {
 public:
  static void Describe(TypeBuilder<MeshCollider>& type);
  Ref<Mesh> sharedMesh;
  bool convex = false;  // uses the mesh's convex hull; needed for a body that moves
};

// The first collider on an object and its active children; may be null. Searches templates too. With `isOwn`,
// children for which it is false are skipped.
const EngineCollider* FindCollider(const SceneObject& object,
                                   bool (*isOwn)(const Transform& child) = nullptr);

}  // namespace engine
