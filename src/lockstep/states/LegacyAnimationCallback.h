// Plays the state machine's animations on the character's LayeredAnimation.
#pragma once

#include "engine/scene/animation/LayeredAnimation.h"
#include "lockstep/states/AIBehaviors.h"
#include "lockstep/states/AnimatorValues.h"

namespace battle {

class AnimationBasedState;

class LegacyAnimationCallback final : public LayeredAnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<LegacyAnimationCallback>& type);

  // Plays on the first layer and ignores `animation.layer`.
  void OnAnimationState(const AIAnimationState& animation) override;
  void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) override;
  // Empty without a state machine or state.
  std::string GetPrevStateName() const;
  std::string GetCurrentStateName() const;

  void OnCreated() override;

 private:
  // Null without a state machine, or when the state has no animation.
  const AnimationBasedState* GetCurrentState() const;
  void SetAnimatorValues();
  void Show(const AIAnimationState& animation, int32_t layer);
  float GetEnhancement() const;

  engine::Ref<engine::LayeredAnimation> animation_;
  engine::Ref<AIBehaviors> machine_;
  AnimatorValues values_;
};

}  // namespace battle
