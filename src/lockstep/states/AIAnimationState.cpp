#include "lockstep/states/AIAnimationState.h"

#include "core/FixedPointFields.h"

namespace battle {

void AIAnimationState::Describe(engine::TypeBuilder<AIAnimationState>& type) {
  using Self = AIAnimationState;
  engine::Registry::Add<WrapMode>();
  type.Name("AIAnimationState").Base<Component>();
  type.Field("name", &Self::name).Field("layer", &Self::layer);
  type.Field("speed", &Self::speed).Field("length", &Self::length);
  type.Field("defaultTransitionTime", &Self::defaultTransitionTime);
  type.Field("animationWrapMode", &Self::animationWrapMode);
  type.Field("crossFadeIn", &Self::crossFadeIn).Field("crossFadeOut", &Self::crossFadeOut);
  type.Field("transitionTime", &Self::transitionTime);
  type.Field("specifyTransitionTime", &Self::specifyTransitionTime);
}

}  // namespace battle
