/*
 * Connects a scene object's clip lists to one LayeredAnimationPlayable and shows the result
 * through a PoseBlend. Play, HasClip and CrossFade reach the states through GetPlayable, which
 * fills the playable on first use, and OnAnimate then advances and applies it.
 */
#include "engine/scene/animation/LegacyAnimation.h"

#include "engine/World.h"
#include "engine/scene/animation/Animator.h"

namespace engine {
namespace {

constexpr float kFadeSeconds = 0.3f;

}  // namespace

void LegacyAnimation::Describe(TypeBuilder<LegacyAnimation>& type) {
  using Self = LegacyAnimation;
  type.Name("Engine.Animation").Base<ClipPlayer>();
  type.Fields<&Self::clips, &Self::clip, &Self::playAutomatically>();
  // The casts pick one overload each, as the bare name would be ambiguous.
  type.Method("Play", static_cast<bool (Self::*)(std::string_view)>(&Self::Play));
  type.Method("Play", static_cast<bool (Self::*)()>(&Self::Play));
  type.Method("IsPlaying", static_cast<bool (Self::*)(std::string_view) const>(&Self::IsPlaying));
  type.Methods<&Self::Stop, &Self::AddClip>();
}

LayeredAnimationPlayable& LegacyAnimation::GetPlayable() {
  // Only the first call reads `clip` and `clips`; later changes to them add no states. The default
  // clip may be in the list as well, so names that are already known are skipped before AddClip
  // would log an error.
  if (!std::exchange(filled_, true)) {
    if (clip) playable_.AddClip(*clip, clip->name);
    for (const auto& entry : clips) {
      if (entry && !playable_.FindState(entry->name)) playable_.AddClip(*entry, entry->name);
    }
  }
  return playable_;
}

void LegacyAnimation::AddClip(AnimationClip& added, std::string_view name) {
  GetPlayable().AddClip(added, name);
}

void LegacyAnimation::RewindUnlessPlaying(std::string_view name) {
  // A stopped state keeps its time, and without this it would go on from there.
  if (auto* const state = FindState(name); state && !state->enabled) state->time = 0;
}

bool LegacyAnimation::Play(std::string_view name) {
  RewindUnlessPlaying(name);
  return GetPlayable().Play(name);
}

bool LegacyAnimation::HasClip(std::string_view name) const {
  return const_cast<LegacyAnimation*>(this)->GetPlayable().FindState(name) != nullptr;
}

void LegacyAnimation::PlayByDefault(std::string_view name) {
  if (const auto* const state = FindState(name)) clip = state->clip;
  Play(name);
}

void LegacyAnimation::CrossFade(std::string_view name, WrapMode wrapMode, float speed) {
  // Set before the crossfade starts, because Enable reads both: with speed -1 and WrapMode::Once,
  // a state rewound to 0 begins at the clip's end.
  if (auto* const state = FindState(name)) {
    state->wrapMode = wrapMode;
    state->speed = speed;
  }
  RewindUnlessPlaying(name);
  GetPlayable().Crossfade(name, kFadeSeconds);
}

void LegacyAnimation::OnAnimate() {
  std::vector<AnimationEvent> events;
  playable_.Advance(Service<World>().GetTime().delta, events);
  // Times and events go on without viewers; only the work on the pose is left out.
  if (Animator::viewerCount > 0) {
    if (!pose_) pose_ = std::make_unique<PoseBlend>(GetTransform());
    playable_.AddTo(*pose_, 1, nullptr);
    pose_->Apply();
  }
  // Sent last, so that a receiver that plays or adds clips can't change the states while Advance
  // loops over them.
  if (!events.empty()) SendEvents(GetSceneObject(), events);
}

}  // namespace engine
