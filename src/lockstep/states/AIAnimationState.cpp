/*
 * Lists the fields of an animation for the engine, those of the simulation together with those for
 * rendering.
 */
#include "lockstep/states/AIAnimationState.h"

#include "core/FixedPointFields.h"

namespace battle {

void AIAnimationState::Describe(engine::TypeBuilder<AIAnimationState>& type) {
  using Self = AIAnimationState;
  // Registers the enum type that `animationWrapMode` uses.
  engine::Registry::Add<WrapMode>();
  type.Base<Component>();
  type.Fields<&Self::name, &Self::layer, &Self::speed, &Self::length, &Self::defaultTransitionTime,
              &Self::animationWrapMode, &Self::crossFadeIn, &Self::crossFadeOut, &Self::transitionTime,
              &Self::specifyTransitionTime>();
}

}  // namespace battle
