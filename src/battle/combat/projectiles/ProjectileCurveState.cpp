/*
 * Moves a projectile along a curve that is stretched to span the way from its start to a chosen
 * end. `Init` picks the end, turns the projectile towards it and derives the scale, the drift and,
 * if asked, the duration. `Move` then adds, tick by tick, the share of curve and drift that
 * belongs to the time passed. The end is fixed in `Init`, so a target that moves later doesn't
 * bend the path.
 */
#include "battle/combat/projectiles/ProjectileCurveState.h"

#include "battle/fighters/Player.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "engine/base/Log.h"

namespace battle {

void ProjectileCurveState::Describe(engine::TypeBuilder<ProjectileCurveState>& type) {
  using Self = ProjectileCurveState;
  type.Base<ProjectileState>()
      .Fields<&Self::curveID, &Self::curveTarget, &Self::heightScale, &Self::autoHeightScale,
              &Self::calculateDurationBySpeed, &Self::autoOffset, &Self::offset, &Self::offsetRadiusMin,
              &Self::offsetRadiusMax>()
      .InertFields<&Self::lengthScale>();
}

void ProjectileCurveState::Init(AIBehaviors& fsm, const InitParam* param) {
  ProjectileState::Init(fsm, param);
  curveScale_ = LVector3::one;
  offsetToTarget_ = LVector3::zero;
  actualTarget_ = CurveTarget::None;
  // `ChooseEnd` uses the controller and the owner unchecked, so this test must stay ahead of it.
  if (!projController || !projectile || !owner()) return;
  if (!curveMgr_) curveMgr_ = fsm.GetComponent<AnimCurveManager>();
  if (!curveMgr_) {
    engine::Log::Error("{0} is needed for {1}", "AnimCurveManager", GetType().GetName());
    return;
  }
  const LVector3 way = ChooseEnd() - Pose().position();
  // The scaled curve covers the horizontal way, so the automatic offset holds only the difference
  // in height. From (0, 2, 0) to (3, 1, 4) the way is (3, -1, 4): the length is 5 and the offset
  // is (0, -1, 0).
  offsetToTarget_ = autoOffset ? LVector3(LFloat::zero, way.y, LFloat::zero) : offset;
  const LFloat scatter = UtilEx::RandomRange(offsetRadiusMin, offsetRadiusMax);
  if (scatter != LFloat::zero) offsetToTarget_ += Lockstep::Math::MathHelper::LRandomForward() * scatter;
  const LVector3 flat(way.x, LFloat::zero, way.z);
  const LFloat length = flat.magnitude();
  // An end straight above or below gives no horizontal direction, so the projectile keeps its
  // facing.
  if (flat != LVector3::zero) Pose().LookRotation(flat.normalized());
  curveScale_ = {length, autoHeightScale ? length : heightScale, length};
  // A length of 5 at speed 10 lasts 0.5 seconds. The test of `speed` also prevents a division by
  // zero.
  if (calculateDurationBySpeed && speed > LFloat::zero) flight.duration = curveScale_.z / speed;
}

LVector3 ProjectileCurveState::ChooseEnd() {
  const LVector3 targetInitPos = projController->launch.targetInitPos;
  // The choice is stored because it may fall back to `None`, and `PreAction` must judge the flight
  // by the end actually used.
  actualTarget_ = curveTarget;
  if (actualTarget_ == CurveTarget::AttackTarget && !HasTarget()) actualTarget_ = CurveTarget::None;
  if (actualTarget_ == CurveTarget::AttackTargetInitPos && targetInitPos == UtilEx::INVALID_POS) {
    actualTarget_ = CurveTarget::None;
  }
  if (actualTarget_ == CurveTarget::AttackTarget) return target()->transform3D()->position();
  if (actualTarget_ == CurveTarget::AttackTargetInitPos) return targetInitPos;
  const LFloat aimed = projController->launch.aimLength;
  // A push of 0.5 with a radius of 8 ends the curve 4 ahead of the owner; a push of 0 counts as
  // none and uses the full radius.
  const LFloat radius = aimed != LFloat::zero ? aimed * targetFindRadius : targetFindRadius;
  const VTTransform& from = *owner()->transform3D();
  return from.position() + from.forward() * radius;
}

bool ProjectileCurveState::PreAction(AIBehaviors& fsm) {
  // A flight aimed at the live target stops when that target is lost. The other two kinds go on
  // without one.
  return ProjectileState::PreAction(fsm) && (actualTarget_ != CurveTarget::AttackTarget || HasTarget());
}

void ProjectileCurveState::Move(AIBehaviors&) {
  const bool lasts = flight.duration != LFloat::zero;
  const LFloat now = lasts ? stateTime / flight.duration : LFloat::zero;
  const LFloat before = lasts ? prevStateTime / flight.duration : LFloat::zero;
  // Before the first tick the previous time is -1. With a duration of 0.5 that makes -2, which
  // would add two whole offsets at once. Later, going from 0.1 to 0.15 seconds adds 0.3 - 0.2 =
  // 0.1 of the offset.
  if (before >= LFloat::zero) Pose().position(Pose().position() + offsetToTarget_ * (now - before));
  LVector3 way;
  if (curveMgr_ && curveMgr_->GetDeltaMoveByNormalizedTime(curveID, before, now, way)) {
    // The step is scaled in the curve's own axes first and then turned into the projectile's
    // facing; the other order would stretch it along world axes.
    Pose().position(Pose().position() + Pose().TransformDirection(LVector3::Scale(way, curveScale_)));
  }
}

}  // namespace battle
