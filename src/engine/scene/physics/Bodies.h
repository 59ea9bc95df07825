// Moving bodies of the engine: rigid bodies and walking characters.
#pragma once

#include "engine/scene/physics/EngineCollider.h"

namespace engine {

// Makes its object a moving body, which carries the colliders of the object and of everything below it.
class Rigidbody final : public Component {
 public:
  static void Describe(TypeBuilder<Rigidbody>& type);
  float mass = 1;
  float drag = 0;
  float angularDrag = 0.05f;
  bool useGravity = true;
  bool isKinematic = false;  // only its transform moves the body, not forces
  Vector3 velocity;
  Vector3 angularVelocity;  // radians a second
};

// A standing capsule that moves only when code calls it, and slides along obstacles.
class CharacterController final : public EngineCollider {
 public:
  // Sides on which a move was stopped.
  enum Touches : int32_t { kNone = 0, kSides = 1, kAbove = 2, kBelow = 4 };

  static void Describe(TypeBuilder<CharacterController>& type);
  float GetReach() const override { return radius; }
  Vector3 center;
  float radius = 0.5f;
  float height = 2;
  float slopeLimit = 45;
  float stepOffset = 0.3f;

  // Moves the object at once and returns its `Touches`. Without a physics world nothing stops it.
  int32_t Move(Vector3 displacement);
  // Moves for one frame with the x and z of `velocity`, and falls by gravity. Returns whether the character
  // then stands on the ground.
  bool SimpleMove(Vector3 velocity);
  bool IsGrounded() const { return (touchMask_ & kBelow) != 0; }

 private:
  int32_t touchMask_ = kNone;
  float fallSpeed_ = 0;
};

}  // namespace engine
