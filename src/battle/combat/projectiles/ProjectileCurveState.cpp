#include "battle/combat/projectiles/ProjectileCurveState.h"

#include "battle/fighters/Player.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "engine/base/Log.h"

namespace battle {

void DescribeType(engine::TypeBuilder<ProjectileCurveState::CurveTarget>& type) {
  using T = ProjectileCurveState::CurveTarget;
  type.Name("ProjectileCurveState.CurveTarget").Enumerator("None", T::None);
  type.Enumerator("AttackTarget", T::AttackTarget).Enumerator("AttackTargetInitPos", T::AttackTargetInitPos);
}

void ProjectileCurveState::Describe(engine::TypeBuilder<ProjectileCurveState>& type) {
  using Self = ProjectileCurveState;
  type.Name("ProjectileCurveState").Base<ProjectileState>().Field("curveID", &Self::curveID);
  type.Field("curveTarget", &Self::curveTarget).Field("lengthScale", &Self::lengthScale);
  type.Field("heightScale", &Self::heightScale).Field("autoHeightScale", &Self::autoHeightScale);
  type.Field("calculateDurationBySpeed", &Self::calculateDurationBySpeed);
  type.Field("autoOffset", &Self::autoOffset).Field("offset", &Self::offset);
  type.Field("offsetRadiusMin", &Self::offsetRadiusMin).Field("offsetRadiusMax", &Self::offsetRadiusMax);
}

void ProjectileCurveState::Init(AIBehaviors& fsm, const InitParam* param) {
  ProjectileState::Init(fsm, param);
  curveScale = LVector3::one;
  offsetToTarget = LVector3::zero;
  actualTarget = CurveTarget::None;
  if (!projController || !projectile || !owner()) return;
  if (!curveMgr) curveMgr = fsm.GetComponent<AnimCurveManager>();
  if (!curveMgr) {
    engine::Log::Error("{0} is needed for {1}", "AnimCurveManager", GetType().GetName());
    return;
  }
  const LVector3 way = ChooseEnd() - pose().position();
  offsetToTarget = autoOffset ? LVector3(LFloat::zero, way.y, LFloat::zero) : offset;
  const LFloat scatter = UtilEx::RandomRange(offsetRadiusMin, offsetRadiusMax);
  if (scatter != LFloat::zero) offsetToTarget += Lockstep::Math::MathHelper::LRandomForward() * scatter;
  const LVector3 flat(way.x, LFloat::zero, way.z);
  const LFloat length = flat.magnitude();
  if (flat != LVector3::zero) pose().LookRotation(flat.normalized());
  curveScale = {length, autoHeightScale ? length : heightScale, length};
  if (calculateDurationBySpeed && speed > LFloat::zero) flight.duration = curveScale.z / speed;
}

LVector3 ProjectileCurveState::ChooseEnd() {
  const LVector3 targetInitPos = projController->launch.targetInitPos;
  actualTarget = curveTarget;
  if (actualTarget == CurveTarget::AttackTarget && !HasTarget()) actualTarget = CurveTarget::None;
  if (actualTarget == CurveTarget::AttackTargetInitPos && targetInitPos == UtilEx::INVALID_POS) {
    actualTarget = CurveTarget::None;
  }
  if (actualTarget == CurveTarget::AttackTarget) return target()->transform3D()->position();
  if (actualTarget == CurveTarget::AttackTargetInitPos) return targetInitPos;
  const LFloat aimed = player ? player->GetInputManager().AttackAxis().magnitude() : LFloat::zero;
  const LFloat radius = aimed != LFloat::zero ? aimed * targetFindRadius : targetFindRadius;
  const VTTransform& from = *owner()->transform3D();
  return from.position() + from.forward() * radius;
}

bool ProjectileCurveState::PreAction(AIBehaviors& fsm) {
  return ProjectileState::PreAction(fsm) && (actualTarget != CurveTarget::AttackTarget || HasTarget());
}

void ProjectileCurveState::Move(AIBehaviors&) {
  const bool lasts = flight.duration != LFloat::zero;
  const LFloat now = lasts ? stateTime / flight.duration : LFloat::zero;
  const LFloat before = lasts ? prevStateTime / flight.duration : LFloat::zero;
  if (before >= LFloat::zero) pose().position(pose().position() + offsetToTarget * (now - before));
  LVector3 way;
  if (curveMgr && curveMgr->GetDeltaMoveByNormalizedTime(curveID, before, now, way)) {
    pose().position(pose().position() + pose().TransformDirection(LVector3::Scale(way, curveScale)));
  }
}

}  // namespace battle
