// Takes players to the places below it, while the screen is dark. Screens darken at their own pace: the first
// client that is ready has the players moved on all of them.
#pragma once

#include "battle/fighters/Player.h"
#include "lockstep/loop/Changes.h"

namespace battle {

class Room;
struct CustomRoomMessage;

class TransferPlatform final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TransferPlatform>& type);
  static constexpr const char* kChange = "transfer";

  engine::Ref<engine::SceneObject> reloadLightMap;  // whose lightmaps count afterwards
  engine::Ref<engine::SceneObject> currentScene;    // told with the end

  // In a tick: for all players together, or for each one once its own screen is dark.
  void OnActive(bool allTransfer, std::function<void()> onFinish);
  // A client is ready.
  static bool OnChange(ChangeID id, const engine::Json& values, int32_t sender);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  // From a client's scripts, to every client.
  void OnReceiveCustomRoomMessage(const CustomRoomMessage& message);
  void TransferAllPlayer() const;
  void TransferToDest(Player& player, size_t index) const;
  // On this device.
  void ShowEnd();
  void Complete();
  // Nobody is moved any more, and the screen must not stay dark.
  void OnStageOver();

  engine::Ref<Room> room_;  // that it holds up
  std::function<void()> onCompleted_;
  int32_t number_ = 0;      // of its latest transfer, among all of the room
  bool takesAll_ = false;   // the latest one
  bool isRunning_ = false;  // everybody waits for it
  bool isCovered_ = false;  // this device's screen, until it is shown again
};

}  // namespace battle
