// Shows a character's state by an animator. Whenever the state plays an animation, sets the animator's
// parameters; the animator then chooses most animations itself.
#pragma once

#include "engine/scene/animation/Animator.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/AnimationLayer.h"
#include "lockstep/states/AnimatorValues.h"

namespace battle {

class MecanimAnimationCallback final : public AnimationReceiver {
 public:
  static constexpr float DEFAULT_TRANSITION_TIME = 0.2f;
  static void Describe(engine::TypeBuilder<MecanimAnimationCallback>& type) {
    type.Base<AnimationReceiver>();
  }

  // Plays `animation` only if it is to fade in. The animator makes all other changes itself, by its
  // parameters.
  void OnAnimationState(const AIAnimationState& animation) override;
  void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) override {
    if (!animations.empty() && animations.front()) OnAnimationState(*animations.front());
  }
  void OnCreated() override;

 private:
  engine::Ref<engine::Animator> animator_;
  engine::Ref<AIBehaviors> machine_;
  engine::Ref<AIAnimationState> prevAnim_;
  AnimatorValues values_;
};

}  // namespace battle
