// Runs a stage's cutscene behind a dark screen. Meanwhile the room pauses, and interface and main camera are
// off.
#pragma once

#include "core/Single.h"
#include "engine/scene/animation/CutscenePlayer.h"

namespace battle {

class CutsceneManager {
 public:
  static constexpr core::Single<CutsceneManager> Instance{};

  // Covers the screen and then plays the cutscene. Ends one that is waiting or running.
  void Play(engine::CutscenePlayer* cutscene);
  // Whether a cutscene plays or waits for the dark screen.
  bool IsBusy() const { return pendingCutscene_ || playingCutscene_; }
  // Calls back after the cutscene, or at once without one. Keeps only the last callback.
  void WaitPlayingCutscene(std::function<void()> onFinished);
  // Ends the cutscene and the pause. Called when the room ends.
  void Stop();

 private:
  void StartPending();
  void Drop();
  void OnFinished(engine::CutscenePlayer& cutscene);
  void PauseGame(bool pause);

  engine::Ref<engine::CutscenePlayer> pendingCutscene_;
  engine::Ref<engine::CutscenePlayer> playingCutscene_;
  std::function<void()> onFinishedCallback_;
  bool paused_ = false;
  std::shared_ptr<void> darkness_;              // hold on the black screen, from `Play` to the end
  std::vector<std::shared_ptr<void>> heldOff_;  // keeps interface and main camera off while a cutscene plays
};

}  // namespace battle
