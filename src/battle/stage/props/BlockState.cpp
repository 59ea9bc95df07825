/*
 * Picks the closest opponent once, when the state begins, and turns the character towards it in
 * each action until the step is over.
 */
#include "battle/stage/props/BlockState.h"

#include "battle/fighters/CharacterQueries.h"

namespace battle {

void BlockState::OnCreated() {
  CharacterBaseState::OnCreated();
  overrideInvincibleStatus = true;
}

void BlockState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  target_ = FindLOpponent({}, {}, CharacterFindMode::Closest);
}

void BlockState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  // The target may have become invalid since `Init`. No other is sought, so the turning just
  // stops.
  if (IsStepOver() || !UtilEx::IsValid(target_.Get()) || !moveAgent()) return;
  const LVector3 way = target_->transform3D()->position() - character->transform3D()->position();
  moveAgent()->RotateTowards(way, rotationSpeed);
}

}  // namespace battle
