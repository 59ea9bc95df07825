// Runs a stage's cutscene behind a dark screen. Meanwhile the room pauses, and interface and main camera are
// off.
#pragma once

#include "engine/stage/animation/CutscenePlayer.h"

namespace battle {

class CutsceneManager {
 public:
  static CutsceneManager& Instance();

  // In place of the one that waits or runs.
  void Play(engine::CutscenePlayer* cutscene);
  // Once it has ended; at once when there is none. The last one to wait counts.
  void WaitPlayingCutscene(std::function<void()> onFinished);
  // With its room.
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
};

}  // namespace battle
