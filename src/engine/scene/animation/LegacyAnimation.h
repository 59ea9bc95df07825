// The plain player of simple objects: one clip at a time, found by its name.
#pragma once

#include "engine/scene/animation/AnimationClips.h"
#include "engine/scene/animation/LayeredAnimationPlayable.h"

namespace engine {

class LegacyAnimation final : public ClipPlayer {
 public:
  static void Describe(TypeBuilder<LegacyAnimation>& type);

  std::vector<Ref<AnimationClip>> clips;
  Ref<AnimationClip> clip;  // the default clip
  bool playAutomatically = true;

  void AddClip(AnimationClip& clip, std::string_view name);
  // Plays the clip `name`, from its beginning unless it is playing. False for an unknown clip.
  bool Play(std::string_view name);
  bool Play() { return clip && Play(clip->name); }
  void Stop() { playable_.StopAll(); }
  bool IsPlaying(std::string_view name) const { return playable_.IsPlaying(name); }
  bool IsPlaying() const { return playable_.IsPlaying(); }
  // Null when there is none.
  LayeredAnimationPlayable::StateInfo* FindState(std::string_view name) {
    return GetPlayable().FindState(name);
  }

  bool HasClip(std::string_view name) const override;
  void PlayByDefault(std::string_view name) override;
  void CrossFade(std::string_view name, WrapMode wrapMode, float speed) override;

  void OnEnabled() override {
    if (playAutomatically) Play();
  }
  void OnDisabled() override { Stop(); }
  void OnAnimate() override;

 private:
  LayeredAnimationPlayable& GetPlayable();
  void RewindUnlessPlaying(std::string_view name);

  LayeredAnimationPlayable playable_;
  std::unique_ptr<PoseBlend> pose_;
  bool filled_ = false;
};

}  // namespace engine
