// Script functions for animations of interface objects and their events.
#include "engine/scene/animation/Animator.h"
#include "engine/scene/rendering/ParticleSystem.h"
#include "interface/scripts/UILuaHelper.h"
#include "launcher/lobby/AnimationEventListener.h"

namespace interface {

using engine::Animator;
using engine::ParticleSystem;
using engine::Transform;
using scripts::Action;
using scripts::On;

namespace {

// Callers use the controller without a check, so an animator that has none counts as missing. The
// list of clips may still be empty.
Animator* AnimatorWithClips(const Transform* transform) {
  auto* const animator = On<Animator>(transform);
  return animator && animator->GetController() ? animator : nullptr;
}

// Play gets the clip's name as the state, so the controller needs a state named like its first
// clip.
void PlayFirstClip(Animator& animator) {
  const auto clips = animator.GetController()->GetClips();
  if (!clips.empty()) animator.Play(clips.front()->name, 0, 0.0f);
}

// Returns how many seconds particles are visible that are all emitted at the start.
float GetLifeTime(const ParticleSystem& particles) {
  // A delay of 0.5 and a lifetime of 2 give 2.5 seconds; a system that doesn't emit counts as 0.
  return particles.emission ? particles.startDelay + particles.startLifetime : 0;
}

float GetParticleLifeTime(const Transform* trans) {
  float longest = 0;
  if (!trans) return longest;
  for (const auto* particles : trans->GetSceneObject().GetComponentsInChildren<ParticleSystem>()) {
    if (particles->GetTransform().GetParent() != trans) longest = std::max(longest, GetLifeTime(*particles));
  }
  return longest;
}

void PlayDefaultAnimation(const Transform* trans) {
  Animator* const animator = AnimatorWithClips(trans);
  if (!animator) return;
  animator->SetEnabled(true);
  PlayFirstClip(*animator);
}

// Adds an event to each clip of the animator. `time` is in seconds; a negative one means the clip's end. A
// time past the end wraps around, and the clips after that one get the wrapped time.
void AddAnimationEvent(const Transform* root, const std::string& eventName, float time) {
  Animator* const animator = AnimatorWithClips(root);
  if (!animator) return;
  animator->SetEnabled(true);
  const auto clips = animator->GetController()->GetClips();
  float at = time;
  for (engine::AnimationClip* const clip : clips) {
    // A clip that already has this event keeps it at its old time, even if `time` differs now. So
    // repeated calls don't make the event fire twice.
    if (std::ranges::count(clip->events, eventName, &engine::AnimationEvent::stringParameter)) continue;
    if (time < 0) at = clip->length;
    // With `time` 3, a clip of 2 seconds gets the event at 1, and a following clip of 4 seconds
    // gets it at 1 as well. A clip of length 0 gets 0, as fmod by 0 gives no number.
    if (at > clip->length) at = clip->length > 0 ? std::fmod(at, clip->length) : 0;
    clip->AddEvent({"OnAnimationEvent", eventName, at});
  }
  if (!clips.empty()) root->GetSceneObject().GetOrAddComponent<launcher::AnimationEventListener>();
}

void ListenAnimationEventOnce(const Transform* root, const std::string& eventName, const Action& callback) {
  Animator* const animator = AnimatorWithClips(root);
  // Without an animation no event would ever come, so the callback runs at once and the script
  // doesn't wait forever.
  if (!animator) return scripts::Call(callback);
  // -1 puts the event at the end of each clip that doesn't have it yet.
  AddAnimationEvent(root, eventName, -1);
  auto* const listener = On<launcher::AnimationEventListener>(root);
  if (!listener) return scripts::Call(callback);
  // Listening begins before the clip is played, so that even the event of a very short clip is
  // caught.
  listener->ListenOnce(eventName, callback);
  PlayFirstClip(*animator);
}

}  // namespace

void UILuaHelper::DescribeAnimations(Builder& type) {
  type.StaticMethods<&GetParticleLifeTime>();
  type.StaticMethod("PlayAnimation", [](Transform* trans, std::string state) {
    if (auto* const animator = On<Animator>(trans)) animator->Play(state);
  });
  type.StaticMethods<&PlayDefaultAnimation>();
  type.StaticMethod("EnableAnimators", [](Transform* root, bool enabled) {
    if (!root) return;
    for (auto* const one : root->GetSceneObject().GetComponentsInChildren<Animator>())
      one->SetEnabled(enabled);
  });
  type.StaticMethod("SetAnimationSpeed", [](Transform* root, float speed) {
    // Changes the animator of `root` alone, unlike EnableAnimators, which goes through the objects
    // below it too.
    if (auto* const animator = On<Animator>(root)) animator->speed = speed;
  });
  type.StaticMethods<&AddAnimationEvent, &ListenAnimationEventOnce>();
}

}  // namespace interface
