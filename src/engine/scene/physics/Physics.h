// Ray casts against the engine's colliders. The simulation never uses them.
#pragma once

#include <limits>

#include "engine/scene/physics/Bodies.h"

namespace engine {

struct Ray {
  Vector3 origin;
  Vector3 direction = Vector3::Forward();
  Vector3 At(float distance) const { return origin + direction * distance; }
};

struct RaycastHit {
  Ref<EngineCollider> collider;
  Vector3 point;
  Vector3 normal;
  float distance = 0;
};

// A component that is told when colliders enter, stay in and leave a trigger: for the triggers of its own
// object, and for the triggers that its object's colliders are in. The trigger or the other collider must
// belong to a Rigidbody or be a CharacterController.
class TriggerListener {
 public:
  static void Describe(TypeBuilder<TriggerListener>& type);
  virtual ~TriggerListener() = default;
  virtual void OnTriggerEnter(EngineCollider& /*other*/) {}
  virtual void OnTriggerStay(EngineCollider& /*other*/) {}  // each fixed step
  virtual void OnTriggerExit(EngineCollider& /*other*/) {}
};

// A component that is told when the mouse clicks on a collider of its object. If several cameras show
// colliders there, only the topmost of these cameras counts.
class ClickListener {
 public:
  static void Describe(TypeBuilder<ClickListener>& type);
  virtual ~ClickListener() = default;
  virtual void OnMouseClick() = 0;
};

// Does the work of Physics and CharacterController: casts rays and moves characters. `current` is null until
// the program starts a physics world.
class PhysicsWorld {
 public:
  static inline PhysicsWorld* current = nullptr;
  virtual ~PhysicsWorld() = default;
  // All hits within `length`, unsorted, at most one for each collider.
  virtual std::vector<RaycastHit> Cast(const Ray& ray, float length, LayerMask layers) = 0;
  virtual int32_t Move(CharacterController& controller, Vector3 displacement) = 0;
};

class Physics {
 public:
  static constexpr float kUnlimited = std::numeric_limits<float>::infinity();
  static inline Vector3 gravity{0, -9.81f, 0};

  // The nearest hit.
  static std::optional<RaycastHit> Raycast(const Ray& ray, float length = kUnlimited,
                                           LayerMask layers = LayerMask::All());
  // All hits, the nearest first.
  static std::vector<RaycastHit> RaycastAll(const Ray& ray, float length = kUnlimited,
                                            LayerMask layers = LayerMask::All());
  // Tests one collider only.
  static std::optional<RaycastHit> Raycast(const EngineCollider& collider, const Ray& ray,
                                           float length = kUnlimited);
};

}  // namespace engine
