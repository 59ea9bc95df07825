// Plays a scene by itself: one clip moves the objects below, cameras among them, and its events call them.
#pragma once

#include "engine/base/Delegate.h"
#include "engine/scene/animation/PoseBlend.h"

namespace engine {

class CutscenePlayer final : public Component {
 public:
  static void Describe(TypeBuilder<CutscenePlayer>& type);

  Ref<AnimationClip> clip;
  std::vector<Ref<SceneObject>> actors;  // active only while it plays

  // Raised once for each play, when it ends or is stopped.
  Event<CutscenePlayer&> onFinished;

  // Plays from the beginning, after ending a cutscene that still runs. Without a clip it ends in the next
  // frame.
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
