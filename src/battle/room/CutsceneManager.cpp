/*
 * Takes a cutscene through waiting, playing and ending. `Play` stores it as pending and asks for
 * the black screen, whose callback `StartPending` pauses the room and starts it. The end arrives
 * through `OnFinished` or a call of `Stop`, which undoes the pause, releases the screen and runs
 * the waiting callback.
 */
#include "battle/room/CutsceneManager.h"

#include "battle/room/BlackScreen.h"
#include "battle/room/Room.h"
#include "lockstep/states/CustomizedCamera.h"

namespace battle {

void CutsceneManager::Play(engine::CutscenePlayer* cutscene) {
  if (!cutscene) return;
  Drop();
  pendingCutscene_ = cutscene;
  BlackScreen::Cover(darkness_, [] { Instance->StartPending(); });
}

void CutsceneManager::StartPending() {
  const auto cutscene = std::exchange(pendingCutscene_, {});
  // An earlier `Play` may have queued this step too; the first one to run takes the cutscene.
  if (!cutscene.WasSet()) return;
  PauseGame(true);
  playingCutscene_ = cutscene;
  // A cutscene hidden in the meantime would never report its end.
  if (!cutscene || !cutscene->IsActiveAndEnabled()) return Stop();
  cutscene->onFinished.Add({this, &CutsceneManager::OnFinished});
  cutscene->Play();
}

void CutsceneManager::WaitPlayingCutscene(std::function<void()> onFinished) {
  if (IsBusy()) {
    onFinishedCallback_ = std::move(onFinished);
  } else if (onFinished) {
    onFinished();
  }
}

// Ends the cutscene without running `onFinishedCallback_`.
void CutsceneManager::Drop() {
  pendingCutscene_ = nullptr;
  const auto cutscene = std::exchange(playingCutscene_, {});
  if (!cutscene) return;
  cutscene->onFinished.Remove({this, &CutsceneManager::OnFinished});
  cutscene->Stop();
}

void CutsceneManager::Stop() {
  Drop();
  PauseGame(false);
  // Comes after `PauseGame`, so that interface and camera are released while the screen is still
  // held dark.
  darkness_.reset();
  // Emptied before the call, so that the callback may register another one.
  if (const auto finished = std::exchange(onFinishedCallback_, {})) finished();
}

void CutsceneManager::OnFinished(engine::CutscenePlayer& cutscene) {
  if (playingCutscene_ == &cutscene) Stop();
}

// Consecutive cutscenes share one pause, but the room counts each of them.
void CutsceneManager::PauseGame(bool pause) {
  const bool wasPaused = std::exchange(paused_, pause);
  // Two cutscenes in a row send true, true, false.
  if (Room::current && (pause || wasPaused)) Room::current->PauseForCutscene(pause);
  if (pause == wasPaused) return;
  heldOff_.clear();
  if (pause && CameraStage::current)
    heldOff_ = {CameraStage::current->HoldGUI(), CameraStage::current->HoldMainCamera()};
}

}  // namespace battle
