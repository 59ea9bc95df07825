// For demonstrations: moves a scene object with a CRigidbody.
#pragma once

#include "collision/2d/CRigidbody.h"
#include "engine/Component.h"

namespace collision {

class TestRigidbody final : public engine::Component {
 public:
  using LFloat = Lockstep::Math::LFloat;
  using LVector3 = Lockstep::Math::LVector3;

  static void Describe(engine::TypeBuilder<TestRigidbody>& type);

  // Copied each frame to the settings shared by all bodies.
  LFloat G;
  LFloat MinSleepSpeed = LFloat::FromRaw(100);
  LFloat FloorFriction{3};
  LFloat Mass{1};
  LVector3 force;

  void AddImpulse() { body_.AddImpulse(force); }
  void ResetSpeed(LFloat ySpeed) { body_.ResetSpeed(ySpeed); }

  void OnStarted() override;
  void OnFrame() override;

 private:
  Lockstep::Logic::CRigidbody body_{std::make_shared<Lockstep::Collision2D::CTransform2D>()};
};

}  // namespace collision
