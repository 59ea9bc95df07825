/*
 * Makes a character hop around its closest opponent, on top of PatrolStateEx. Init relies on the
 * base Init to call SetupPatrolInfo, which picks the opponent and makes its position the patrol
 * centre. CalcDir then compares the hop with the direction to the opponent, and the result selects
 * the animation and the speed. Without an opponent the state is an ordinary patrol.
 */
#include "battle/actors/states/SatelliteState.h"

#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/Player.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"

namespace battle {

void SatelliteState::Describe(engine::TypeBuilder<SatelliteState>& type) {
  using Self = SatelliteState;
  type.Base<PatrolStateEx>()
      .Fields<&Self::facingMode, &Self::moveFactorCrosswise, &Self::useStateMoveSpeedForMonsterPlayer>();
}

LFloat SatelliteState::GetRealTimeSpeed() const {
  const bool byState = useStateMoveSpeedForMonsterPlayer && player && player->playerData.isMonster;
  return byState ? originMoveSpeed : PatrolStateEx::GetRealTimeSpeed();
}

bool SatelliteState::FacesTarget() const {
  return facingMode == FacingMode::FaceToTarget && UtilEx::IsValid(target_.Get());
}

void SatelliteState::Init(AIBehaviors& fsm, const InitParam* param) {
  target_ = nullptr;
  hadTarget_ = hopsSideways_ = false;
  // SetupPatrolInfo may set the speed to zero for the first turn. The configured value is put back
  // after the base Init, so the zero doesn't last into later entries.
  const LFloat turning = rotationSpeed;
  PatrolStateEx::Init(fsm, param);
  rotationSpeed = turning;
  if (!FacesTarget()) return;
  const Dir dir = CalcDir();
  SwitchAnimation(fsm, static_cast<int32_t>(dir));
  initParam.SetInt(static_cast<int32_t>(dir));
  initParam.SetFloat(static_cast<float>(target_->networkID()));
  hopsSideways_ = dir == Dir::Left || dir == Dir::Right;
  // The direction wasn't known during the base Init, so the speed is set again here. With speed 4
  // and a crosswise factor of 0.5, a sideways hop gets 2.
  moveAgent()->ResetMoveSpeed(GetWalkSpeed());
}

LFloat SatelliteState::GetWalkSpeed() const {
  return hopsSideways_ ? GetRealTimeSpeed() * moveFactorCrosswise : GetRealTimeSpeed();
}

void SatelliteState::SetupPatrolInfo(Character& owner) {
  target_ = FindLOpponent({}, {}, CharacterFindMode::Closest);
  hadTarget_ = UtilEx::IsValid(target_.Get());
  if (!hadTarget_) return PatrolStateEx::SetupPatrolInfo(owner);
  patrolCenter = target_->transform3D()->position();
  // With rotation speed 0 the walk doesn't turn the character away from its target.
  if (FacesTarget()) rotationSpeed = LFloat::zero;
}

SatelliteState::Dir SatelliteState::CalcDir() const {
  // The cosines are about 0.707 and -0.5. A hop within 45 degrees of the target is Front, one at
  // 120 degrees or more is Back, and those between are sideways.
  static const LFloat diffFront = Lockstep::Math::MathHelper::CosDegree(LFloat(45));
  static const LFloat diffBack = Lockstep::Math::MathHelper::CosDegree(LFloat(120));
  const LVector3 own = character->transform3D()->position();
  const LVector3 toTarget = target_->transform3D()->position() - own;
  const LVector3 toMove = targetPosition - own;
  // A zero vector has no direction to normalize.
  if (toTarget == LVector3::zero || toMove == LVector3::zero) return Dir::Front;
  const LFloat ahead = LVector3::Dot(toTarget.normalized(), toMove.normalized());
  if (ahead >= diffFront) return Dir::Front;
  if (ahead <= diffBack) return Dir::Back;
  // A quarter turn about the y axis: a target along (0, 0, 1) gives (1, 0, 0), so a positive dot
  // product means right.
  const LVector3 right(toTarget.z, toTarget.y, -toTarget.x);
  return LVector3::Dot(right.normalized(), toMove.normalized()) > LFloat::zero ? Dir::Right : Dir::Left;
}

// Plays the animation for this hop's direction, not a random one.
void SatelliteState::PlayRandomAnimation(AIBehaviors& fsm) {
  fsm.PlayAnimation(GetCurrentAnimation());
}

bool SatelliteState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = PatrolStateEx::PreAction(fsm);
  // Losing the target ends the state only if there was one at the start.
  return goesOn && (!hadTarget_ || UtilEx::IsValid(target_.Get()));
}

void SatelliteState::DoAction(AIBehaviors& fsm) {
  PatrolStateEx::DoAction(fsm);
  if (!IsStepOver() && FacesTarget()) moveAgent()->LookAt(target_->transform3D()->position());
}

void SatelliteState::StateEnded(AIBehaviors& fsm) {
  // Turns to the target in both facing modes, unlike DoAction.
  if (UtilEx::IsValid(target_.Get()) && moveAgent()) moveAgent()->LookAt(target_->transform3D()->position());
  PatrolStateEx::StateEnded(fsm);
}

}  // namespace battle
