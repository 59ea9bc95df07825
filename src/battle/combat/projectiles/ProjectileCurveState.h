// A flight along an authored curve, which is scaled to reach from the start to the target.
#pragma once

#include "battle/combat/projectiles/ProjectileState.h"
#include "lockstep/objects/AnimCurveManager.h"

namespace battle {

class ProjectileCurveState final : public ProjectileState {
 public:
  // Where the curve ends; without a target, ahead of the owner.
  enum class CurveTarget : int32_t { None, AttackTarget, AttackTargetInitPos };
  static void Describe(engine::TypeBuilder<ProjectileCurveState>& type);

  std::string curveID;
  CurveTarget curveTarget = CurveTarget::None;
  LFloat lengthScale = LFloat::one;
  LFloat heightScale = LFloat::one;
  bool autoHeightScale = false;  // true: scales the height like the length and ignores `heightScale`
  bool calculateDurationBySpeed = false;
  bool autoOffset = true;  // rises or falls to the target's height on the way
  LVector3 offset;         // added in the course of the flight; ignored with `autoOffset`

  // Limits of a random horizontal distance by which the flight drifts off in a random direction.
  LFloat offsetRadiusMin;
  LFloat offsetRadiusMax;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 protected:
  void Move(AIBehaviors& fsm) override;

 private:
  LVector3 ChooseEnd();

  engine::Ref<AnimCurveManager> curveMgr_;
  LVector3 curveScale_ = LVector3::one;
  LVector3 offsetToTarget_;
  CurveTarget actualTarget_ = CurveTarget::None;
};

}  // namespace battle
