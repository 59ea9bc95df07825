// How the simulation drives an object's animation, and which clips it may look up.
#pragma once

#include <span>

#include "lockstep/states/AIAnimationState.h"

namespace battle {

// Shows the animations that the state machine plays.
class AnimationReceiver : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationReceiver>& type);
  virtual void OnAnimationState(const AIAnimationState& animation) = 0;
  // One animation for each layer; entries may be null.
  virtual void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) = 0;
};

// Base class of the receivers that play characters' animations.
class LayeredAnimationReceiver : public AnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<LayeredAnimationReceiver>& type);
  // Switches without a cross-fade: a looping animation must not fade into itself.
  bool ignoreTransTime = false;
};

using engine::AnimationClips;
using engine::ClipPlayer;

}  // namespace battle
