#include "battle/room/CutsceneManager.h"

#include "battle/room/Room.h"
#include "lockstep/states/CustomizedCamera.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

void CutsceneManager::Play(engine::CutscenePlayer* cutscene) {
  if (!cutscene) return;
  Drop();
  pendingCutscene_ = cutscene;
  script_slots::LuaFunctionHelper::CoverScreen([] { Instance->StartPending(); });
}

void CutsceneManager::StartPending() {
  const auto cutscene = std::exchange(pendingCutscene_, {});
  if (!cutscene.WasSet()) return;
  PauseGame(true);
  playingCutscene_ = cutscene;
  // A cutscene hidden in the meantime would never report its end.
  if (!cutscene || !cutscene->IsActiveAndEnabled()) return Stop();
  cutscene->onFinished.Add({this, &CutsceneManager::OnFinished});
  cutscene->Play();
}

void CutsceneManager::WaitPlayingCutscene(std::function<void()> onFinished) {
  if (pendingCutscene_ || playingCutscene_) {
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
  // Setting a cutscene covers the screen. Uncover it even if the cutscene's object has been destroyed since.
  const bool wasBusy = pendingCutscene_.WasSet() || playingCutscene_.WasSet() || paused_;
  Drop();
  PauseGame(false);
  if (wasBusy) script_slots::LuaFunctionHelper::ShowScreen();
  if (const auto finished = std::exchange(onFinishedCallback_, {})) finished();
}

void CutsceneManager::OnFinished(engine::CutscenePlayer& cutscene) {
  if (playingCutscene_ == &cutscene) Stop();
}

// Consecutive cutscenes share one pause.
void CutsceneManager::PauseGame(bool pause) {
  if (std::exchange(paused_, pause) == pause) return;
  if (Room::current) Room::current->PauseForCutscene(pause);
  heldOff_.clear();
  if (pause && CameraStage::current)
    heldOff_ = {CameraStage::current->HoldGUI(), CameraStage::current->HoldMainCamera()};
}

}  // namespace battle
