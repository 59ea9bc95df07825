/*
 * Draws a random point around a patrol centre and walks the character there. `Init` fixes the
 * centre, draws until a valid point is found and starts the walk. The end of the walk sets
 * `isTargetReached`, on which `PreAction` stops the state.
 */
#include "battle/actors/states/PatrolStateEx.h"

#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"

namespace battle {

using Lockstep::Math::LQuaternion;

void PatrolStateEx::Describe(engine::TypeBuilder<PatrolStateEx>& type) {
  using Self = PatrolStateEx;
  type.Base<CharacterBaseState>()
      .Fields<&Self::centerMode, &Self::patrolRadiusMin, &Self::patrolRadiusMax, &Self::patrolAngleMin,
              &Self::patrolAngleMax>();
}

void PatrolStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  // Counts as reached until a walk starts. Without a move agent, or after three failed draws,
  // `PreAction` therefore returns false instead of waiting for an arrival.
  isTargetReached = true;
  if (!character || !moveAgent()) return;
  SetupPatrolInfo(*character);
  constexpr int32_t maxAttemptCount = 3;
  for (int32_t i = 0; i < maxAttemptCount; ++i) {
    if (!ChooseTarget()) continue;
    isTargetReached = false;
    return WalkTo(targetPosition);
  }
}

void PatrolStateEx::SetupPatrolInfo(Character& owner) {
  patrolCenter =
      centerMode == CenterMode::BornPosition ? owner.InitialPosition() : owner.transform3D()->position();
}

bool PatrolStateEx::ChooseTarget() {
  const LFloat radius = UtilEx::RandomRange(patrolRadiusMin, patrolRadiusMax);
  const LFloat angle = UtilEx::RandomRange(patrolAngleMin, patrolAngleMax);
  const bool turnsBack = UtilEx::RandomRange(0, 2) == 0;
  LVector3 way = character->transform3D()->position() - patrolCenter;
  way.y = LFloat::zero;
  // At the centre itself, as with `CurrentPosition`, there is no direction to normalize, so the
  // character's forward direction stands in.
  const LVector3 from =
      way.sqrMagnitude() > LFloat::zero ? way.normalized() : character->transform3D()->forward();
  const LVector3 direction = LQuaternion::AngleAxis(turnsBack ? -angle : angle, LVector3::up) * from;
  // For a character 5 units along +x from the centre, an angle of 180 and a radius of 2 propose
  // the point 2 units along -x.
  return VTCharacterMoveAgent::CalcValidPosition(patrolCenter + direction * radius, targetPosition);
}

bool PatrolStateEx::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  return goesOn && !isTargetReached;
}

}  // namespace battle
