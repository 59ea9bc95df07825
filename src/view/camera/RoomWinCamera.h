// Shows the victory: places this device's player on a marked spot before a camera of its own.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/room/ports/Shows.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class RoomWinCamera final : public WinCamera {
 public:
  static void Describe(engine::TypeBuilder<RoomWinCamera>& type);

  engine::Ref<engine::Transform> playerPos;  // if unset, the child "PlayerPos"
  std::string playerState = "Idle";

  // Calls `completed` when the player's state ends, at the latest after the designers' time limit or when the
  // camera is destroyed.
  void Play(std::function<void()> completed) override;

  void OnCreated() override;
  void OnDisabled() override { Finish(); }
  void OnDestroyed() override;

 private:
  // False if the player's state wasn't changed.
  bool PlacePlayer(const std::function<void()>& completed);
  void Finish();
  // Lets the rendered player follow the simulation again, and shows its shadow.
  void Release();

  bool isPlaying_ = false;
  engine::Ref<Player> placed_;
  engine::Ref<GameObjectBaseState> state_;
  engine::Delegate<void()> done_;
};

}  // namespace battle
