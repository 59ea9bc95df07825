// Plays a cutscene. Its clip moves the objects below the player's object, cameras among them, and the events
// of the clip call methods on the player's object.
#pragma once

#include "engine/base/Delegate.h"
#include "engine/scene/animation/PoseBlend.h"

namespace engine {

class CutscenePlayer final : public Component {
 public:
  static void Describe(TypeBuilder<CutscenePlayer>& type);

  Ref<AnimationClip> clip;
  std::vector<Ref<SceneObject>> actors;  // objects that are active only while the cutscene plays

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
