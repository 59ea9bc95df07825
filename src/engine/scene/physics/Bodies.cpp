/*
 * Describes both kinds of bodies and turns calls that move a character into displacements.
 * SimpleMove makes one from its velocity and the fall speed and passes it to Move, which hands it
 * to the current physics world and keeps the sides that were touched. IsGrounded reads those, so
 * it tells of the last move.
 */
#include "engine/scene/physics/Bodies.h"

#include "engine/World.h"
#include "engine/scene/physics/Physics.h"

namespace engine {

void Rigidbody::Describe(TypeBuilder<Rigidbody>& type) {
  using Self = Rigidbody;
  type.In("Engine").Base<Component>();
  type.Fields<&Self::mass, &Self::drag, &Self::angularDrag, &Self::useGravity, &Self::isKinematic>();
  type.Properties<&Self::velocity, &Self::angularVelocity, &Self::useGravity, &Self::isKinematic>();
}

void CharacterController::Describe(TypeBuilder<CharacterController>& type) {
  using Self = CharacterController;
  type.In("Engine").Base<EngineCollider>();
  type.Fields<&Self::center, &Self::radius, &Self::height, &Self::slopeLimit, &Self::stepOffset>();
  type.Property("isGrounded", &Self::IsGrounded).Properties<&Self::radius>();
  type.Methods<&Self::Move, &Self::SimpleMove>();
}

int32_t CharacterController::Move(Vector3 displacement) {
  if (PhysicsWorld* const physics = PhysicsWorld::current) {
    touchMask_ = physics->Move(*this, displacement);
  } else {
    GetTransform().SetPosition(GetTransform().GetPosition() + displacement);
    touchMask_ = kNone;
  }
  return touchMask_;
}

bool CharacterController::SimpleMove(Vector3 velocity) {
  const float seconds = Service<World>().GetTime().delta;
  // Ground ends a fall, but gravity still counts: at 0.02 seconds a frame, -0.196 presses the
  // character down to touch the ground again.
  fallSpeed_ = IsGrounded() ? 0 : fallSpeed_;
  fallSpeed_ += Physics::gravity.y * seconds;
  Move(Vector3{velocity.x, fallSpeed_, velocity.z} * seconds);
  return IsGrounded();
}

}  // namespace engine
