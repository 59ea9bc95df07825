// Calls a callback when a clip of a legacy animation has ended, and then forgets it.
#pragma once

#include "engine/scene/animation/LegacyAnimation.h"

namespace battle {

class AnimationPlayListener final : public engine::Component {
 public:
  using Completed = engine::Delegate<void(std::string)>;
  static void Describe(engine::TypeBuilder<AnimationPlayListener>& type) {
    type.Base<Component>();
    type.Fields<&AnimationPlayListener::animatiom>();
    type.Methods<&AnimationPlayListener::Listen>();
  }

  engine::Ref<engine::LegacyAnimation> animatiom;  // if unset, the legacy animation on the same object

  // Waits for the end of `clip`. Replaces the clip and callback of an earlier call.
  void Listen(std::string clip, Completed completed) {
    animationName_ = std::move(clip);
    onCompleted_ = std::move(completed);
  }

  void OnCreated() override {
    if (!animatiom) animatiom = GetComponent<engine::LegacyAnimation>();
  }
  void OnFrame() override {
    if (!animatiom || !onCompleted_ || animatiom->IsPlaying(animationName_)) return;
    const Completed completed = std::exchange(onCompleted_, {});
    completed(animationName_);
  }

 private:
  std::string animationName_;
  Completed onCompleted_;
};

}  // namespace battle
