/*
 * Describes the rigid body and the character controller, and moves the latter. Both ways of moving
 * end in Move, which asks the physics world if there is one and otherwise shifts the transform
 * unhindered. SimpleMove adds falling, whose speed it keeps from call to call.
 */
#include "engine/stage/physics/Bodies.h"

#include "engine/World.h"
#include "engine/stage/physics/Physics.h"

namespace engine {

void Rigidbody::Describe(TypeBuilder<Rigidbody>& type) {
  using Self = Rigidbody;
  type.Name("Engine.Rigidbody").Base<Component>();
  type.Field("mass", &Self::mass).Field("drag", &Self::drag).Field("angularDrag", &Self::angularDrag);
  type.Field("useGravity", &Self::useGravity).Field("isKinematic", &Self::isKinematic);
  type.Property("velocity", &Self::velocity).Property("angularVelocity", &Self::angularVelocity);
  type.Property("useGravity", &Self::useGravity).Property("isKinematic", &Self::isKinematic);
}

void CharacterController::Describe(TypeBuilder<CharacterController>& type) {
  using Self = CharacterController;
  type.Name("Engine.CharacterController").Base<EngineCollider>();
  type.Field("center", &Self::center).Field("radius", &Self::radius).Field("height", &Self::height);
  type.Field("slopeLimit", &Self::slopeLimit).Field("stepOffset", &Self::stepOffset);
  type.Property("isGrounded", &Self::IsGrounded).Property("radius", &Self::radius);
  type.Method("Move", &Self::Move).Method("SimpleMove", &Self::SimpleMove);
}

int32_t CharacterController::Move(Vector3 displacement) {
  if (PhysicsWorld* const physics = PhysicsWorld::current) {
    touches_ = physics->Move(*this, displacement);
  } else {
    GetTransform().SetPosition(GetTransform().GetPosition() + displacement);
    touches_ = kNone;
  }
  return touches_;
}

// The y of `velocity` is ignored. Call it once a frame, as each call adds a whole frame of
// gravity. With gravity -10 and frames of 0.1 s, a fall from rest has speed -1 and moves by -0.1,
// then -2 and -0.2.
bool CharacterController::SimpleMove(Vector3 velocity) {
  const float seconds = World::Get().GetTime().delta;
  // On the ground the old speed is dropped, but this frame's gravity still presses downwards.
  fall_speed_ = IsGrounded() ? 0 : fall_speed_;
  fall_speed_ += Physics::gravity.y * seconds;
  Move(Vector3{velocity.x, fall_speed_, velocity.z} * seconds);
  return IsGrounded();
}

}  // namespace engine
