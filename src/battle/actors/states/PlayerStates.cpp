/*
 * Blends a dodge by the stick, plays a scene camera while its state lasts, and holds a player in a
 * state during an interaction. The interaction reports back through a callback that sets
 * `completed_`, which PreAction reads to decide whether the state goes on.
 */
#include "battle/actors/states/PlayerStates.h"

#include "battle/fighters/Player.h"

namespace battle {

void LockDodgeState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  if (!player) return;
  const engine::Vector2 axis = player->GetInputManager().moveAxis;
  // Tests the squared length, so the stick is at rest when less than 0.00001 from its centre.
  // BlendY is then -1: an axis of (0, 0) blends as (0, -1).
  const bool atRest = axis.x * axis.x + axis.y * axis.y < 1e-10f;
  for (AnimatorVariable& value : animatorValues) {
    if (value.varType == AnimatorVariable::AnimVarType::BlendX) value.floatValue = axis.x;
    if (value.varType == AnimatorVariable::AnimVarType::BlendY) value.floatValue = atRest ? -1 : axis.y;
  }
}

// ---- Camera

void CustomizeCameraState::Describe(engine::TypeBuilder<CustomizeCameraState>& type) {
  type.Base<GameObjectBaseState>();
  type.Fields<&CustomizeCameraState::customizedCamera>();
}

void CustomizeCameraState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  if (customizedCamera) camera_.Play(*customizedCamera, *this);
}

void CustomizeCameraState::StateEnded(AIBehaviors& fsm) {
  camera_.Stop();
  GameObjectBaseState::StateEnded(fsm);
}

void CustomizeCameraState::OnDestroyed() {
  camera_.Abort();
}

// ---- Interactive objects

void PlayerInteractState::Describe(engine::TypeBuilder<PlayerInteractState>& type) {
  type.Base<CharacterBaseState>();
  type.Fields<&PlayerInteractState::endOnCompleted>();
}

void PlayerInteractState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  // Must come before Interact: a callback that runs during that call would otherwise have its
  // result wiped.
  completed_ = false;
  interObj_ = player ? player->GetCurrentInteractiveObject() : PartRef<Interactive>();
  if (!interObj_) return;
  // `course` identifies this entry into the state: a late call from an earlier one is ignored.
  interObj_.Get()->Interact(*player, [self = engine::Ref<PlayerInteractState>(this), course = GetCourse()] {
    if (self && self->GetCourse() == course) self->completed_ = true;
  });
}

bool PlayerInteractState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  // Without an object the state ends here. Completion ends it only with `endOnCompleted`.
  return goesOn && interObj_ && !(endOnCompleted && completed_);
}

void PlayerInteractState::StateEnded(AIBehaviors& fsm) {
  CharacterBaseState::StateEnded(fsm);
  interObj_ = {};
}

}  // namespace battle
