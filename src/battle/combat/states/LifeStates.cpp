/*
 * Takes characters through appearing, dying and removal, mainly by switching the collider and
 * reporting to the fighter. Entering `DeadStateEx` kills a fighter that is still alive, reports
 * the start of the dead state and lays the body to rest; the end is reported when the state
 * finishes. `DestroyState` reports the same end for a fighter, but destroys the object of a
 * character that can't fight.
 */
#include "battle/combat/states/LifeStates.h"

#include "core/FixedPointFields.h"
#include "core/SceneOperations.h"
#include "engine/base/Log.h"

namespace battle {

namespace {

// Call `Stop` first: ending a move through walls enables the collider.
void TakeBodyAway(Character& character) {
  if (character.moveAgent()) character.moveAgent()->Stop();
  character.EnableCollider(false);
}

}  // namespace

void LayToRest(Character& character) {
  character.RemoveAllStatusEffects();
  TakeBodyAway(character);
}

bool DieIn(const AIBehaviors& fsm, FightableCharacter& fighter) {
  fighter.Kill(true);
  // Read only after the kill, because a listener may have moved the fighter on to another state.
  const BaseState* const current = fsm.GetCurrentState();
  return fighter.Lives() && current && current->IsFinal();
}

// ---- Birth

void BornState::Describe(engine::TypeBuilder<BornState>& type) {
  type.Base<CharacterBaseState>();
  type.Fields<&BornState::enableColliderFromFrame>();
}

void BornState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (character) character->EnableCollider(false);
}

void BornState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (!IsStepOver() && IsFrameJustMatched(enableColliderFromFrame)) character->EnableCollider(true);
}

void BornState::StateEnded(AIBehaviors& fsm) {
  CharacterBaseState::StateEnded(fsm);
  // Also covers a state that ends before the animation reaches `enableColliderFromFrame`.
  if (character) character->EnableCollider(true);
}

// ---- Death

void DeadStateEx::Describe(engine::TypeBuilder<DeadStateEx>& type) {
  type.Base<CharacterRecoverAmmoState>().Fields<&DeadStateEx::duration>();
}

void DeadStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterRecoverAmmoState::Init(fsm, param);
  if (!character) return;
  if (fightableCharacter) {
    // After a revival the rest must be skipped, or the living fighter would lose its status
    // effects and its collider.
    if (!DieIn(fsm, *fightableCharacter)) return;
    fightableCharacter->OnDeadStateBegin();
  }
  LayToRest(*character);
  engine::SceneObject& object = character->GetSceneObject();
  if (!CommonExtern::FindChild(&object, kRootBone)) {
    engine::Log::Error("Cannot find root bone [{0}] for dead state of [{1}]", kRootBone, object.GetName());
  }
}

bool DeadStateEx::PreAction(AIBehaviors& fsm) {
  // Call the base first: it also advances the state's time.
  const bool plays = CharacterRecoverAmmoState::PreAction(fsm);
  // With a `duration` of 2, an animation of 1.5 seconds is outlasted and the state ends at 2; an
  // animation of 3 seconds keeps it going until 3. A negative `duration` fails the first test
  // whatever the animation does.
  return duration >= LFloat::zero && (plays || stateTime < duration);
}

void DeadStateEx::OnStateFinished(AIBehaviors& fsm) {
  CharacterRecoverAmmoState::OnStateFinished(fsm);
  if (fightableCharacter && !IsStepOver()) fightableCharacter->OnDeadStateEnd();
}

// ---- Removal

void DestroyState::Describe(engine::TypeBuilder<DestroyState>& type) {
  type.Base<CharacterBaseState>();
  type.Fields<&DestroyState::executionMode, &DestroyState::delayTime>();
}

void DestroyState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (!character || executionMode != ExecutionMode::DisableAndDelay) return;
  character->EnableRender(false);
  TakeBodyAway(*character);
}

bool DestroyState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  // `OnStateEnd` ignores `delayTime`. In the other modes the limit is exclusive: with a delay of
  // 0.5 the state stops once `stateTime` is 0.5, or earlier if the base says so.
  return goesOn && (executionMode == ExecutionMode::OnStateEnd || stateTime < delayTime);
}

void DestroyState::OnStateFinished(AIBehaviors& fsm) {
  CharacterBaseState::OnStateFinished(fsm);
  if (IsStepOver()) return;
  // A fighter is only told that its dead state is over; its object is not destroyed here.
  if (fightableCharacter) {
    fightableCharacter->OnDeadStateEnd();
  } else {
    engine::Service<engine::World>().Destroy(fsm.GetSceneObject());
  }
}

void DestroySimpleState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  engine::Service<engine::World>().Destroy(fsm.GetSceneObject());
}

}  // namespace battle
