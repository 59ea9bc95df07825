#include "view/camera/RoomWinCamera.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/LocalControls.h"
#include "core/SceneOperations.h"
#include "core/TimeInfoManager.h"
#include "engine/Guard.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"
#include "view/camera/GameMainCamera.h"

namespace battle {

void RoomWinCamera::Describe(engine::TypeBuilder<RoomWinCamera>& type) {
  type.Base<WinCamera>().Fields<&RoomWinCamera::playerPos, &RoomWinCamera::playerState>();
}

void RoomWinCamera::Play(std::function<void()> completed) {
  isPlaying_ = true;
  Finish();
  const auto* const settings = GameGlobalSettings::Instance.Get();
  const auto seconds = static_cast<float>(settings ? settings->sceneManagementOptions.winCameraMaxTime : 10);
  done_ = core::TimeInfoManager::WithTimeout(
      [completed = std::move(completed)] {
        if (completed) completed();
      },
      seconds);
  // Don't change the player's state or keys while the match is running: the simulation would differ from that
  // of other clients, or from the match's recording.
  const bool isMatchRunning = LockstepManager::Instance && LockstepManager::Instance->HasStarted();
  bool waits = isMatchRunning;
  engine::Guard("Victory camera", [&] {
    Player* const self = Battlefield::current->GetSelfPlayer();
    const bool isPlaced = self && Place(*self);
    if (isPlaced && !isMatchRunning) waits = EnterState(*self);
    if (LocalControls::current) LocalControls::current->Stop();
    if (self && !isMatchRunning) self->GetInputManager().ClearBattleKeys();
    GameMainCamera::Instance->SetVisible(false);
    GetSceneObject().SetActive(true);
  });
  if (!waits) Finish();
}

bool RoomWinCamera::Place(Player& player) {
  const engine::Transform* const place = playerPos ? playerPos.Get() : GetTransform().Find("PlayerPos");
  if (!place) return false;
  player.EnableShadow(false);
  player.stealth.IgnoreCloaks(true);
  // Keep the player's model at this place even if the simulation moves the player.
  player.transform3D()->canSetPostion = false;
  placed_ = &player;
  CommonExtern::CopyFrom(player.GetTransform(), *place);
  return true;
}

bool RoomWinCamera::EnterState(Player& player) {
  auto* const state = dynamic_cast<GameObjectBaseState*>(player.GetStateByName(playerState));
  if (!state) {
    engine::Log::Error("Cannot find state [{0}] of player [{1}]", playerState,
                       player.GetSceneObject().GetName());
    return false;
  }
  state_ = state;
  Listen(state->onStateFinished, &RoomWinCamera::Finish);
  player.ChangeActiveState(state);
  return true;
}

// Stops waiting for the end of the player's state, and calls the callback. Later calls do nothing.
void RoomWinCamera::Finish() {
  if (state_) StopListening(state_->onStateFinished, &RoomWinCamera::Finish);
  state_ = nullptr;
  if (const auto done = std::exchange(done_, {})) engine::Guard("Victory camera", [&] { done(); });
}

void RoomWinCamera::OnDestroyed() {
  if (placed_) {
    placed_->transform3D()->canSetPostion = true;
    placed_->EnableShadow(true);
    placed_->stealth.IgnoreCloaks(false);
  }
  Finish();
}

}  // namespace battle
