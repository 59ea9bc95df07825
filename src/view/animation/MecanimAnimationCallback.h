// Passes the state machine's animations to an animator that has states of its own.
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

  // Passes on only animations that fade, as the animator finds its other transitions itself.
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
