/*
 * Turns the animation requests of states into calls on the LayeredAnimation among the object's
 * children. A request first applies the animator values of the current state, then fades to the
 * animation at a speed that this state can raise. OnCreated has to find both components before.
 * Without the animation component requests have no effect; without a state machine they play at
 * their plain speed and set no values.
 */
#include "lockstep/states/LegacyAnimationCallback.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

using engine::Log;

void LegacyAnimationCallback::Describe(engine::TypeBuilder<LegacyAnimationCallback>& type) {
  engine::Registry::Add<engine::LayeredAnimation>();
  type.Base<LayeredAnimationReceiver>();
  type.Properties<&LegacyAnimationCallback::ignoreTransTime>();
}

void LegacyAnimationCallback::OnCreated() {
  const engine::SceneObject& object = GetSceneObject();
  animation_ = object.GetComponentInChildren<engine::LayeredAnimation>();
  if (!animation_) Log::Error("No animation component found for [{0}]", object.GetName());
  machine_ = GetComponent<AIBehaviors>();
  if (!machine_) Log::Error("No AiBehaviors component found for [{0}]", object.GetName());
}

const AnimationBasedState* LegacyAnimationCallback::GetCurrentState() const {
  return machine_ ? dynamic_cast<const AnimationBasedState*>(machine_->GetCurrentState()) : nullptr;
}

void LegacyAnimationCallback::SetAnimatorValues() {
  const AnimationBasedState* const state = GetCurrentState();
  if (!animation_ || !state) return;
  // The lambda uses animation_ unchecked, so the null check above has to stay in front of it.
  values_.Enter(state->animatorValues,
                [this](int32_t id, double value) { animation_->SetParameter(id, value); });
}

void LegacyAnimationCallback::OnAnimationState(const AIAnimationState& animation) {
  SetAnimatorValues();
  Show(animation, 0);
}

void LegacyAnimationCallback::OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) {
  SetAnimatorValues();
  for (const auto& animation : animations) {
    // Entries may be null. Each of the others uses its own layer, and one whose name isn't found
    // doesn't keep the rest from playing.
    if (animation) Show(*animation, animation->layer);
  }
}

void LegacyAnimationCallback::Show(const AIAnimationState& animation, int32_t layer) {
  if (!animation_) return;
  const auto state = animation_->GetState(animation.name, layer);
  if (!state) {
    Log::Warning("The animation state \"{0}\" couldn't be found.", animation.name);
    return;
  }
  state.wrapMode(animation.animationWrapMode);
  state.speed(animation.speed.ToFloat() * GetEnhancement());
  // An animation that doesn't loop and still plays is stopped first, so that the fade begins from
  // a stopped animation. A loop is left running.
  if (animation.animationWrapMode != WrapMode::Loop && animation_->IsPlaying(animation.name, layer))
    animation_->Stop(animation.name, layer);
  animation_->CrossFade(animation.name, ignoreTransTime ? 0 : animation.defaultTransitionTime.ToFloat(),
                        layer);
}

// Factor for the animation's own speed: an enhancement of 0.5 gives 1.5, so speed 2 becomes 3. The
// factor is 1 when the current state isn't based on an animation.
float LegacyAnimationCallback::GetEnhancement() const {
  const AnimationBasedState* const state = GetCurrentState();
  return state ? (LFloat::one + state->GetAnimationSpeedEnhancement()).ToFloat() : 1;
}

std::string LegacyAnimationCallback::GetPrevStateName() const {
  const BaseState* const state = machine_ ? machine_->GetPreviousState() : nullptr;
  return state ? state->name : "";
}

std::string LegacyAnimationCallback::GetCurrentStateName() const {
  const BaseState* const state = machine_ ? machine_->GetCurrentState() : nullptr;
  return state ? state->name : "";
}

}  // namespace battle
