// An animation that a state can play. The simulation uses `speed` and `length` only and never reads the clip,
// so a host without rendering gets the same result.
#pragma once

#include "engine/scene/animation/AnimationClips.h"
#include "lockstep/states/AIComponent.h"
#include "math/LFloat.h"

namespace battle {

using engine::WrapMode;
using Lockstep::Math::LFloat;

class AIAnimationState final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIAnimationState>& type);

  std::string name;  // name of the clip in its layer
  int32_t layer = 0;
  LFloat speed = LFloat::one;
  LFloat length;  // seconds at speed 1
  // Duration of the cross-fade in seconds; a non-looping animation ends that much earlier.
  LFloat defaultTransitionTime;

  // For rendering only.
  WrapMode animationWrapMode = WrapMode::Default;
  bool crossFadeIn = false;
  bool crossFadeOut = false;
  float transitionTime = 0;
  bool specifyTransitionTime = false;
};

}  // namespace battle
