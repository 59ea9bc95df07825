#include "view/animation/MecanimAnimationCallback.h"

#include "engine/base/Log.h"

namespace battle {

void MecanimAnimationCallback::OnCreated() {
  animator_ = GetComponent<engine::Animator>();
  if (!animator_)
    engine::Log::Warning("No animator component found for the '{0}' object", GetSceneObject().GetName());
}

void MecanimAnimationCallback::OnAnimationState(const AIAnimationState& animation) {
  if (prevAnim_ == &animation) return;
  const bool fades = animation.crossFadeIn || (prevAnim_ && prevAnim_->crossFadeOut);
  if (fades && animator_) {
    animator_->CrossFade(
        animation.name, animation.specifyTransitionTime ? animation.transitionTime : DEFAULT_TRANSITION_TIME);
  }
  prevAnim_ = const_cast<AIAnimationState*>(&animation);
}

}  // namespace battle
