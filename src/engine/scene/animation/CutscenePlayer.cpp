/*
 * Steps one clip through time: Play resets the clock, OnAnimate poses the objects and sends the
 * events passed in that frame, and each end goes through Stop, which hides the actors and raises
 * onFinished.
 */
#include "engine/scene/animation/CutscenePlayer.h"

#include "engine/World.h"
#include "engine/scene/animation/Animator.h"

namespace engine {

void CutscenePlayer::Describe(TypeBuilder<CutscenePlayer>& type) {
  using Self = CutscenePlayer;
  Registry::Add<AnimationClip>();
  type.In("Engine").Base<Component>();
  type.Fields<&Self::clip, &Self::actors>();
  type.Methods<&Self::Play, &Self::Stop>().Property("isPlaying", &Self::IsPlaying);
}

void CutscenePlayer::ShowActors(bool active) {
  // Loops over a copy, as SetActive may run code that changes `actors`.
  for (const auto& actor : std::vector(actors)) {
    if (actor) actor->SetActive(active);
  }
}

void CutscenePlayer::Play() {
  Stop();
  playing_ = true;
  time_ = 0;
  ShowActors(true);
}

void CutscenePlayer::Stop() {
  // Clearing the flag first makes a nested or repeated Stop return here.
  if (!std::exchange(playing_, false)) return;
  ShowActors(false);
  onFinished(*this);
}

void CutscenePlayer::OnAnimate() {
  if (!playing_) return;
  // Uses unscaled time, as the scaled clock may stand still during a cutscene.
  const FrameTime& time = Service<World>().GetTime();
  const double before = time_;
  time_ += time.GetPlayedDelta();
  const Ref<CutscenePlayer> self(this);
  if (clip) {
    if (!pose_) pose_ = std::make_unique<PoseBlend>(GetTransform());
    const ClipSample sample{clip.Get(), static_cast<float>(std::min<double>(time_, clip->length)), 1};
    pose_->AddLayer({&sample, 1}, 1, nullptr);
    pose_->Apply();
    std::vector<AnimationEvent> events;
    clip->CollectEvents(before, time_, false, events);
    SendEvents(GetSceneObject(), events);
  }
  // The events may have destroyed this player or stopped it, hence both checks.
  if (self && playing_ && (!clip || time_ >= clip->length)) Stop();
}

}  // namespace engine
