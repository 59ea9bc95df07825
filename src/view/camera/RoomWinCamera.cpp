#include "view/camera/RoomWinCamera.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/LocalControls.h"
#include "battle/room/Room.h"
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

void RoomWinCamera::OnCreated() {
  if (!isPlaying_) GetSceneObject().SetActive(false);
}

void RoomWinCamera::Play(std::function<void()> completed) {
  isPlaying_ = true;
  Finish();
  bool waits = false;
  engine::Guard("Victory camera", [&] {
    waits = PlacePlayer(completed);
    if (LocalControls::current) LocalControls::current->Stop();
    Player* const self = Battlefield::current->GetSelfPlayer();
    if (self && !Room::IsOnline()) self->GetInputManager().ClearBattleKeys();
    GameMainCamera::Instance->SetVisible(false);
    GetSceneObject().SetActive(true);
  });
  if (!waits && completed) completed();
}

bool RoomWinCamera::PlacePlayer(const std::function<void()>& completed) {
  const engine::Transform* const place = playerPos ? playerPos.Get() : GetTransform().Find("PlayerPos");
  Player* const player = Battlefield::current->GetSelfPlayer();
  if (!place || !player) return false;
  player->EnableShadow(false);
  // Keep the player's model at this place until the player is spawned again, even if the simulation moves the
  // player.
  player->transform3D()->canSetPostion = false;
  placed_ = player;
  Listen(player->onSpawned, &RoomWinCamera::Release);
  CommonExtern::CopyFrom(player->GetTransform(), *place);
  auto* const state = dynamic_cast<GameObjectBaseState*>(player->GetStateByName(playerState));
  if (!state) {
    engine::Log::Error("Cannot find state [{0}] of player [{1}]", playerState,
                       player->GetSceneObject().GetName());
    return false;
  }
  // Don't change the state while the match is running: only this client would do it, and its simulation would
  // differ from the others.
  if (LockstepManager::Instance && LockstepManager::Instance->HasStarted()) return false;
  const auto* const settings = GameGlobalSettings::Instance.Get();
  const auto seconds = static_cast<float>(settings ? settings->sceneManagementOptions.winCameraMaxTime : 10);
  done_ = core::TimeInfoManager::WithTimeout(completed, seconds);
  state_ = state;
  Listen(state->onStateFinished, &RoomWinCamera::Finish);
  player->ChangeActiveState(state);
  return true;
}

// Stops waiting for the end of the player's state, and calls the callback. Later calls do nothing.
void RoomWinCamera::Finish() {
  if (state_) StopListening(state_->onStateFinished, &RoomWinCamera::Finish);
  state_ = nullptr;
  if (const auto done = std::exchange(done_, {})) engine::Guard("Victory camera", [&] { done(); });
}

void RoomWinCamera::OnDestroyed() {
  Release();
  Finish();
}

void RoomWinCamera::Release() {
  if (!placed_) return;
  StopListening(placed_->onSpawned, &RoomWinCamera::Release);
  placed_->transform3D()->canSetPostion = true;
  placed_->EnableShadow(true);
  placed_ = nullptr;
}

}  // namespace battle
