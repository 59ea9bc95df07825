// A flight along an authored curve, stretched from where it begins to where it shall end.
#pragma once

#include "battle/combat/projectiles/ProjectileState.h"
#include "lockstep/objects/AnimCurveManager.h"

namespace battle {

class ProjectileCurveState final : public ProjectileState {
 public:
  // The end; without one it lies ahead of the owner.
  enum class CurveTarget : int32_t { None, AttackTarget, AttackTargetInitPos };
  static void Describe(engine::TypeBuilder<ProjectileCurveState>& type);

  std::string curveID;
  CurveTarget curveTarget = CurveTarget::None;
  LFloat lengthScale = LFloat::one;
  LFloat heightScale = LFloat::one;
  bool autoHeightScale = false;  // as high as it is long
  bool calculateDurationBySpeed = false;
  bool autoOffset = true;  // rises or falls to the end's height on the way
  LVector3 offset;         // else it gains this
  LFloat offsetRadiusMin;  // and so much to any side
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
