// Plays a scene by itself: one clip moves the objects below, cameras among them, and its events call them.
#pragma once

#include "engine/base/Delegate.h"
#include "engine/stage/animation/PoseBlend.h"

namespace engine {

class CutscenePlayer final : public Component {
 public:
  static void Describe(TypeBuilder<CutscenePlayer>& type);

  Ref<AnimationClip> clip;
  std::vector<Ref<SceneObject>> actors;  // active only while it plays

  // Heard once for each play, be it over or stopped.
  Event<CutscenePlayer&> onFinished;

  // From the beginning; one that runs already ends first. Without a clip it is over in the next frame.
  void Play();
  void Stop();
  bool IsPlaying() const { return playing_; }

  void OnAnimate() override;
  void OnDisabled() override { Stop(); }

 private:
  void ShowActors(bool active);

  bool playing_ = false;
  double time_ = 0;
  std::unique_ptr<PoseBlend> pose_;
};

}  // namespace engine
