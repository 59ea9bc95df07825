// What the simulation tells the animation of an object, and where it asks the little that it needs to know.
#pragma once

#include <span>

#include "lockstep/states/AIAnimationState.h"

namespace battle {

// Told which animations to show.
class AnimationReceiver : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationReceiver>& type);
  virtual void OnAnimationState(const AIAnimationState& animation) = 0;
  // One for each layer; entries may be none.
  virtual void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) = 0;
};

// The one on animated characters.
class LayeredAnimationReceiver : public AnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<LayeredAnimationReceiver>& type);
  // Snap to the next animation: an animation that goes on in its loop must not fade into itself.
  bool ignoreTransTime = false;
};

using engine::AnimationClips;
using engine::ClipPlayer;

}  // namespace battle
