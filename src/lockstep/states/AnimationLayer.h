// What the simulation tells the animation of an object and the little it asks of it. The presentation derives
// its components from these.
#pragma once

#include <optional>
#include <span>

#include "lockstep/states/AIAnimationState.h"

namespace battle {

// Told which animations to show.
class AnimationReceiver : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AnimationReceiver>& type) {
    type.Name("AnimationReceiver").Base<Component>();
  }
  virtual void OnAnimationState(const AIAnimationState& animation) = 0;
  // One for each layer; entries may be none.
  virtual void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) = 0;
};

// The one on animated characters.
class LayeredAnimationReceiver : public AnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<LayeredAnimationReceiver>& type) {
    type.Name("LayeredAnimationReceiver").Base<AnimationReceiver>();
  }
  // Snap to the next animation: an animation that goes on in its loop must not fade into itself.
  bool ignoreTransTime = false;
};

// The clips of a character on their layers, and their playing states.
class AnimationClips : public engine::Component {
 public:
  struct Clip {
    bool loops;
  };
  static void Describe(engine::TypeBuilder<AnimationClips>& type) {
    type.Name("AnimationClips").Base<Component>();
  }
  // The answer must be the same on every client, with pictures or without. None when there is no such clip.
  virtual std::optional<Clip> FindClip(std::string_view name, int32_t layer) const = 0;
  // Without effect or 0 for a clip that isn't there.
  virtual void SetTime(std::string_view name, int32_t layer, float seconds) = 0;
  virtual void SetSpeed(std::string_view name, int32_t layer, float speed) = 0;
  virtual float GetSpeed(std::string_view name, int32_t layer) const = 0;
};

// The plain clip player of simple objects.
class ClipPlayer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ClipPlayer>& type) { type.Name("ClipPlayer").Base<Component>(); }
  virtual bool HasClip(std::string_view name) const = 0;
  virtual void PlayByDefault(std::string_view name) = 0;
  virtual void CrossFade(std::string_view name, WrapMode wrapMode, float speed) = 0;
};

}  // namespace battle
