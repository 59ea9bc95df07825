/*
 * Tells the engine about the component and state types of the battle layer. The `Describe`
 * functions here give a type's base class and the fields it exposes, and `RegisterLockstepTypes`
 * passes a list of types to the engine in a single call.
 */
#include "lockstep/Types.h"

#include "lockstep/loop/LockstepManager.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/objects/NetObject.h"
#include "lockstep/objects/ObjectParts.h"
#include "lockstep/states/AIAnimationStates.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/AIComponent.h"
#include "lockstep/states/AnimationLayer.h"
#include "lockstep/states/AnimatorVariable.h"
#include "lockstep/states/CharacterAnimator.h"
#include "lockstep/states/CooldownBaseState.h"
#include "lockstep/states/Effects.h"
#include "lockstep/states/LegacyAnimationCallback.h"
#include "lockstep/states/TimerTriggers.h"

namespace battle {

void AttackController::Describe(engine::TypeBuilder<AttackController>& type) {
  type.Base<Component>();
}

void AIComponent::Describe(engine::TypeBuilder<AIComponent>& type) {
  type.Base<Component>();
  // Only fields named here are described; a new member of the class needs its own entry.
  type.Fields<&AIComponent::displayName>();
}

void AnimationReceiver::Describe(engine::TypeBuilder<AnimationReceiver>& type) {
  type.Base<Component>();
}

void LayeredAnimationReceiver::Describe(engine::TypeBuilder<LayeredAnimationReceiver>& type) {
  // Names the direct base, which itself names Component, so the chain is described link by link.
  type.Base<AnimationReceiver>();
}

void AnimatorVariable::Describe(engine::TypeBuilder<AnimatorVariable>& type) {
  using Self = AnimatorVariable;
  // AnimVarType is added here, as part of describing the type that uses it, and so does not appear
  // in the list of `RegisterLockstepTypes`.
  engine::Registry::Add<AnimVarType>();
  type.Fields<&Self::name, &Self::varType, &Self::booleanOrTrigerValue, &Self::intValue, &Self::floatValue,
              &Self::notResetOnFinish>()
      .InertFields<&Self::resetOnEnter>();
}

void RegisterLockstepTypes() {
  using engine::Registry;
  engine::AddTypes<LockstepManager, NetObject, AnimCurveManager, AIBehaviors, AIComponent, AIAnimationState,
                   AIAnimationStates, CooldownBaseState, GameObjectBaseState, LegacyAnimationCallback,
                   CharacterAnimator, DelayTrigger, TimerTrigger, StateFX, AudioInfo>();
}

}  // namespace battle
