/*
 * Forwards animation states to a clip player that is looked up once, on creation. Without a
 * player, requests are ignored; with one, a clip that it lacks only causes a warning.
 */
#include "lockstep/states/CharacterAnimator.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace battle {

using engine::Log;

void CharacterAnimator::OnCreated() {
  const engine::SceneObject& object = GetSceneObject();
  anim_ = object.GetComponentInChildren<ClipPlayer>();
  // The parents are searched only when the object and its children have no player.
  if (!anim_) anim_ = object.GetComponentInParent<ClipPlayer>();
  if (!anim_) {
    Log::Warning("No animation component found for the '{0}' object or child objects", object.GetName());
  }
}

void CharacterAnimator::OnAnimationState(const AIAnimationState& animation) {
  if (!anim_) return;
  if (anim_->HasClip(animation.name)) {
    anim_->CrossFade(animation.name, animation.animationWrapMode, animation.speed.ToFloat());
  } else {
    Log::Warning("The animation state \"{0}\" couldn't be found.", animation.name);
  }
}

// Requests go out in list order, and null entries are skipped.
void CharacterAnimator::OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) {
  for (const auto& animation : animations) {
    if (animation) OnAnimationState(*animation);
  }
}

}  // namespace battle
