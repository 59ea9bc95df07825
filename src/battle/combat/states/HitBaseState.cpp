/*
 * Keeps a thrown character on the `Float` layer from `Init` until it is on the ground or the state
 * ends, whichever comes first; `restored_` ensures that the override is lifted once per run.
 */
#include "battle/combat/states/HitBaseState.h"

#include "battle/data/GameLayer.h"
#include "core/FixedPointFields.h"

namespace battle {

void HitBaseState::Describe(engine::TypeBuilder<HitBaseState>& type) {
  type.Base<CharacterBaseState>();
  type.Fields<&HitBaseState::stateTotalTime>();
}

void HitBaseState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  hitIntensity = 0;
  isOnGround = false;
  if (!character) return;
  character->OverrideLayer(GameLayer::ID::Float());
  // Cleared only after the layer was overridden, so without a character there is nothing to
  // restore.
  restored_ = false;
}

bool HitBaseState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  // The limit is inclusive: with the default of 1, a `stateTime` of exactly 1 still goes on.
  return goesOn && stateTime <= stateTotalTime;
}

void HitBaseState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (!IsStepOver() && CanRestoreStatus()) RestoreStatus();
}

void HitBaseState::StateEnded(AIBehaviors& fsm) {
  CharacterBaseState::StateEnded(fsm);
  RestoreStatus();
}

void HitBaseState::RestoreStatus() {
  if (std::exchange(restored_, true) || !character) return;
  character->OverrideLayer({});
}

}  // namespace battle
