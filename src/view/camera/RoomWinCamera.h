// Shows the victory: the local player on a marked place, seen by a camera made for it.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/room/ports/Shows.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class RoomWinCamera final : public WinCamera {
 public:
  static void Describe(engine::TypeBuilder<RoomWinCamera>& type);

  engine::Ref<engine::Transform> playerPos;  // else the child "PlayerPos"
  std::string playerState = "Idle";

  // `completed` is called when the player's state ends, at the latest after the time that designers set or
  // when the camera goes.
  void Play(std::function<void()> completed) override;

  void OnCreated() override;
  void OnDisabled() override { Finish(); }
  void OnDestroyed() override;

 private:
  // False when no state began.
  bool PlacePlayer(const std::function<void()>& completed);
  void Finish();
  // Lets the player's picture follow the simulation again, with its shadow.
  void Release();

  bool isPlaying_ = false;
  engine::Ref<Player> placed_;
  engine::Ref<GameObjectBaseState> state_;
  engine::Delegate<void()> done_;
};

}  // namespace battle
