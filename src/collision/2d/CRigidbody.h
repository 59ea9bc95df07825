// A body that falls, lands on the floor at height 0 and slides until it stops.
#pragma once

#include <memory>

#include "collision/2d/CTransform2D.h"

namespace Lockstep::Logic {

using Collision2D::CTransform2D;
using Math::LFloat;
using Math::LMath;
using Math::LVector3;

class CRigidbody {
 public:
  explicit CRigidbody(std::shared_ptr<CTransform2D> moved) : transform2D(std::move(moved)) {}

  // Settings for all bodies: gravity, the speed on the floor below which a body sleeps, the speed lost on the
  // floor per second, and the limit of the falling speed.
  static inline LFloat G{10};
  static inline LFloat MinSleepSpeed = LFloat::FromRaw(100);
  static inline LFloat FloorFriction{20};
  static inline LFloat MinYSpd{-10};

  std::shared_ptr<CTransform2D> transform2D;
  // Units per second.
  LVector3 Speed;
  LFloat Mass{1};
  bool isEnable = true;
  // The body is at rest, until it gets an impulse or is found in the air.
  bool isSleep = false;
  bool isOnFloor = false;

  void DoStart() { isOnFloor = isSleep = TestOnFloor(transform2D->Pos3()); }
  // The floor test uses the position before the step, so a falling body ends one step below the floor before
  // it lands.
  void DoUpdate(LFloat deltaTime);
  void AddImpulse(const LVector3& force) {
    isSleep = false;
    Speed += force / Mass;
  }
  void ResetSpeed(LFloat ySpeed = LFloat::zero) { Speed = {LFloat::zero, ySpeed, LFloat::zero}; }

  static bool TestOnFloor(const LVector3& pos) { return pos.y <= LFloat::zero; }
};

}  // namespace Lockstep::Logic
