// Shows the victory: puts this device's player on a marked place, which this camera looks at.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/room/ports/Shows.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class RoomWinCamera final : public WinCamera {
 public:
  static void Describe(engine::TypeBuilder<RoomWinCamera>& type);

  engine::Ref<engine::Transform> playerPos;  // where the player stands; if unset, the child "PlayerPos"
  std::string playerState = "Idle";

  // Shows the player in the state `playerState`. Calls `completed` when that state ends, but at the latest
  // after `winCameraMaxTime`, or when the camera is destroyed. While the match is running, the player keeps
  // its state, and the shot lasts for `winCameraMaxTime`.
  void Play(std::function<void()> completed) override;

  void OnDisabled() override { Finish(); }
  void OnDestroyed() override;

 protected:
  bool IsPlaying() const override { return isPlaying_; }

 private:
  // Return false if the stage has no place, or the player has no such state.
  bool Place(Player& player);
  bool EnterState(Player& player);
  void Finish();

  bool isPlaying_ = false;
  engine::Ref<Player> placed_;
  engine::Ref<GameObjectBaseState> state_;
  engine::Delegate<void()> done_;
};

}  // namespace battle
