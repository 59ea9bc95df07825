// One animation that a state can play. The simulation counts time by `speed` and `length`, never by the clip,
// so that a host without pictures comes to the same result.
#pragma once

#include "engine/stage/animation/AnimationClips.h"
#include "lockstep/states/AIComponent.h"
#include "math/LFloat.h"

namespace battle {

using engine::WrapMode;
using Lockstep::Math::LFloat;

class AIAnimationState final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIAnimationState>& type);

  std::string name;  // of the clip on its layer
  int32_t layer = 0;
  LFloat speed = LFloat::one;
  LFloat length;  // seconds at speed 1
  // Seconds of the cross-fade; an animation that doesn't loop ends that much earlier.
  LFloat defaultTransitionTime;

  // For the eye only.
  WrapMode animationWrapMode = WrapMode::Default;
  bool crossFadeIn = false;
  bool crossFadeOut = false;
  float transitionTime = 0;
  bool specifyTransitionTime = false;
};

}  // namespace battle
