/*
 * Passes a state's parameters to the animator, and starts a cross-fade when the animation changes
 * and one is asked for.
 */
#include "view/animation/MecanimAnimationCallback.h"

#include "engine/base/Log.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

void MecanimAnimationCallback::OnCreated() {
  animator_ = GetComponent<engine::Animator>();
  machine_ = GetComponent<AIBehaviors>();
  if (!animator_)
    engine::Log::Warning("No animator component found for the '{0}' object", GetSceneObject().GetName());
}

void MecanimAnimationCallback::OnAnimationState(const AIAnimationState& animation) {
  const auto* const state =
      machine_ ? dynamic_cast<const AnimationBasedState*>(machine_->GetCurrentState()) : nullptr;
  // Stands before the check for a repeated animation, so that the parameters are set even when the
  // same one plays on.
  if (animator_ && state) {
    values_.Enter(state->animatorValues, [this](int32_t id, double value) { animator_->Set(id, value); });
  }
  if (prevAnim_ == &animation) return;
  const bool fades = animation.crossFadeIn || (prevAnim_ && prevAnim_->crossFadeOut);
  if (fades && animator_) {
    animator_->CrossFade(
        animation.name, animation.specifyTransitionTime ? animation.transitionTime : DEFAULT_TRANSITION_TIME);
  }
  // Remembered even without a fade, as its `crossFadeOut` has a say in the next change.
  prevAnim_ = const_cast<AIAnimationState*>(&animation);
}

}  // namespace battle
