// Plays the animations of a simple object on its clip player.
#pragma once

#include "lockstep/states/AnimationLayer.h"

namespace battle {

class CharacterAnimator final : public AnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<CharacterAnimator>& type) {
    engine::Registry::Add<ClipPlayer>();
    type.Base<AnimationReceiver>();
  }
  void OnAnimationState(const AIAnimationState& animation) override;
  void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) override;
  void OnCreated() override;

 private:
  engine::Ref<ClipPlayer> anim_;
};

}  // namespace battle
