// Moves players to the positions of this object's children while the screen is dark. Screens darken at
// different speeds: the first client whose screen is dark has the players moved on all clients.
#pragma once

#include "battle/fighters/Player.h"
#include "core/ReadByTicks.h"
#include "lockstep/loop/Changes.h"

namespace battle {

class Room;
struct CustomRoomMessage;

class TransferPlatform final : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<TransferPlatform>& type);
  static constexpr const char* kChange = "transfer";

  engine::Ref<engine::SceneObject> reloadLightMap;  // object with the lightmaps to use after the transfer
  engine::Ref<engine::SceneObject> currentScene;    // sent with ON_TRANSFER_COMPLETED

  // Call it in a tick. Moves all players together, or each one once its own screen is dark.
  void OnActive(bool allTransfer, std::function<void()> onFinish);
  // Called in a tick when a client has reported that its screen is dark.
  static bool OnChange(ChangeID id, const engine::Json& values, int32_t sender);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // Called on every client for a message from one client's scripts.
  void OnReceiveCustomRoomMessage(const CustomRoomMessage& message);
  // Both return the functions of scripts that await a walk which the transfer ends. Some may be empty.
  using WalkEnds = std::vector<std::function<void()>>;
  WalkEnds TransferAllPlayer() const;
  std::function<void()> TransferToDest(Player& player, size_t index) const;
  // Brightens this device's screen again, with the destination's lightmaps and the camera reset.
  void ShowEnd();
  void Complete();
  // Cancels the transfer and brightens the screen.
  void OnStageOver();

  static inline std::vector<engine::Ref<TransferPlatform>> started_;  // platforms that have begun a transfer
  engine::Ref<Room> room_;                                            // the room that the transfer has paused
  std::shared_ptr<void> pause_;
  std::function<void()> onCompleted_;
  int32_t number_ = 0;              // number of the latest transfer, unique in the room
  bool takesAll_ = false;           // the latest transfer moves all players
  bool isRunning_ = false;          // a transfer is running, and the match is paused
  std::shared_ptr<void> darkness_;  // hold on this device's black screen
};

}  // namespace battle
