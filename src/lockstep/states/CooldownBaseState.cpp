/*
 * Starts the cooldown at creation, on entry or at the end of the state, depending on the settings;
 * `Available` then reports false until the time is reached.
 */
#include "lockstep/states/CooldownBaseState.h"

#include "core/FixedPointFields.h"

namespace battle {

void CooldownBaseState::Describe(engine::TypeBuilder<CooldownBaseState>& type) {
  using Self = CooldownBaseState;
  engine::Registry::Add<CooldownMode>();
  type.Base<AnimationBasedState>();
  type.Fields<&Self::cooldownable, &Self::cooldownMode, &Self::cooldownTime,
              &Self::resetBeforeFirstTimeUse>();
}

void CooldownBaseState::OnCreated() {
  AnimationBasedState::OnCreated();
  if (cooldownable && resetBeforeFirstTimeUse) TriggerCooldown();
}

void CooldownBaseState::Init(AIBehaviors& fsm, const InitParam* param) {
  AnimationBasedState::Init(fsm, param);
  if (cooldownable && cooldownMode == CooldownMode::ResetOnStart) TriggerCooldown();
}

void CooldownBaseState::StateEnded(AIBehaviors& fsm) {
  // Counting from the end lengthens the wait: a state that runs 3 seconds with a cooldown of 5 is
  // available again 8 seconds after entry, but after 5 with `ResetOnStart`.
  if (cooldownable && cooldownMode == CooldownMode::ResetOnEnd) TriggerCooldown();
  AnimationBasedState::StateEnded(fsm);
}

}  // namespace battle
