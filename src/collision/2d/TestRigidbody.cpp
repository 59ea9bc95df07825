/*
 * Runs a rigid body from a scene object: the object's position seeds the body once, and from then
 * on each frame steps the body and writes its position back, replacing any other movement of the
 * object.
 */
#include "collision/2d/TestRigidbody.h"

#include "core/FixedPointFields.h"
#include "engine/World.h"

namespace collision {

using Lockstep::Logic::CRigidbody;
using Lockstep::Math::LMathExtension;

void TestRigidbody::Describe(engine::TypeBuilder<TestRigidbody>& type) {
  using Self = TestRigidbody;
  type.Base<Component>();
  type.Fields<&Self::G, &Self::force, &Self::MinSleepSpeed, &Self::FloorFriction, &Self::Mass>();
  type.Methods<&Self::AddImpulse, &Self::ResetSpeed>();
}

void TestRigidbody::OnStarted() {
  body_.transform2D->Pos3(LMathExtension::ToLVector3(GetTransform().GetPosition()));
  body_.DoStart();
}

void TestRigidbody::OnFrame() {
  // These three are static, so with several such components the last one to run decides; Mass
  // belongs to this body.
  CRigidbody::G = G;
  CRigidbody::MinSleepSpeed = MinSleepSpeed;
  CRigidbody::FloorFriction = FloorFriction;
  body_.Mass = Mass;
  body_.DoUpdate(engine::Service<engine::World>().GetTime().delta);
  GetTransform().SetPosition(LMathExtension::ToVector3(body_.transform2D->Pos3()));
}

}  // namespace collision
