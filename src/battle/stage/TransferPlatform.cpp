#include "battle/stage/TransferPlatform.h"

#include "battle/fighters/ports/MainCamera.h"
#include "battle/room/BlackScreen.h"
#include "battle/room/Room.h"
#include "battle/room/RoomEvents.h"
#include "battle/stage/props/Lightmaps.h"
#include "collision/DesignedPose.h"
#include "collision/SimulatedPose.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;

void TransferPlatform::Describe(engine::TypeBuilder<TransferPlatform>& type) {
  type.Base<Component>().Fields<&TransferPlatform::reloadLightMap, &TransferPlatform::currentScene>();
}

void TransferPlatform::OnCreated() {
  for (const auto& end : MessengerEvents::STAGE_ENDS) Listen(end, &TransferPlatform::OnStageOver);
  Listen(MessengerEvents::ON_RECEIVE_CUSTOM_ROOM_MESSAGE, &TransferPlatform::OnReceiveCustomRoomMessage);
}

void TransferPlatform::OnReceiveCustomRoomMessage(const CustomRoomMessage& message) {
  if (!IsEnabledInMatch(*this)) return;
  if (message.type == "TransferCommand" && message.message == GetSceneObject().GetName()) OnActive(true, {});
}

void TransferPlatform::OnActive(bool allTransfer, std::function<void()> onFinish) {
  Room* const room = Room::current.Get();
  // Start no transfer after the last tick: nothing would brighten the screen again.
  if (!room || room->IsOver() || GetSceneObject().GetComponentInParent<Room>(true) != room) return;
  // Complete a running transfer first, or its `onFinish` would never be called.
  if (isRunning_) {
    ShowEnd();
    Complete();
  }
  std::erase_if(started_, [&](const auto& one) { return !one || one == this || one->room_ != room; });
  started_.emplace_back(this);
  room_ = room;
  number_ = room->CountChange(kChange);
  takesAll_ = allTransfer;
  isRunning_ = true;
  onCompleted_ = std::move(onFinish);
  pause_ = room->HoldPlay();
  room->status.SetFreePicking(true);
  room->DestroyAllPuppet();
  const int32_t who = allTransfer ? 0 : battleValues.selfPlayerID;
  BlackScreen::Cover(darkness_, {this, [id = engine::Format("{0},{1},", number_, who)] {
                                   if (Room::current)
                                     Room::current->SendStageChange(kChange, id, engine::Json::Object());
                                 }});
}

bool TransferPlatform::OnChange(ChangeID id, const engine::Json&, int32_t sender) {
  const auto [number, who] = id.ReadNumbers<2>();
  if (!Room::current) return false;
  const auto found = std::ranges::find_if(started_, [number = number](const auto& one) {
    return one && one->room_ == Room::current && one->number_ == number;
  });
  // Accept only transfers that the platform has started: one for all players, or the sender's own.
  if (found == started_.end() || who != ((*found)->takesAll_ ? 0 : sender)) return false;
  TransferPlatform& platform = **found;
  // A transfer of all players happens once; when players are transferred one by one, each may still follow.
  if (platform.takesAll_ && !platform.isRunning_) return false;
  WalkEnds walks;
  if (platform.takesAll_) {
    walks = platform.TransferAllPlayer();
  } else if (Player* const player = Battlefield::current->GetPlayer(who)) {
    const auto index = static_cast<size_t>(Room::current->GetPlayerIndex(player->playerID()));
    walks.push_back(platform.TransferToDest(*player, index));
  }
  // When players are transferred one by one, only the sender's screen is dark now.
  if (platform.takesAll_ || who == battleValues.selfPlayerID) platform.ShowEnd();
  // The first client's report ends the transfer; later ones only move their own player.
  if (platform.isRunning_) platform.Complete();
  // Last, as scripts may start the next transfer.
  for (const auto& end : walks) {
    if (end) GuardStep("a script that awaited a walk", end);
  }
  return true;
}

TransferPlatform::WalkEnds TransferPlatform::TransferAllPlayer() const {
  RefList<Player> players = Battlefield::current->GetRealPlayers();
  std::ranges::stable_sort(players, {}, [](const auto& one) { return one->playerID(); });
  WalkEnds walks;
  for (size_t i = 0; i < players.size(); ++i) {
    if (players[i]) walks.push_back(TransferToDest(*players[i], i));
  }
  return walks;
}

std::function<void()> TransferPlatform::TransferToDest(Player& player, size_t index) const {
  const auto places = Lockstep::Collision::DesignedPose::GetPlaces(GetTransform());
  const SimulatedPose place(places.empty() ? GetTransform() : *places[std::min(index, places.size() - 1)]);
  if (!player.moveAgent()) return {};
  auto walk = player.GiveUpWalk();  // would lead back, as to this platform
  player.moveAgent()->Teleport(place.GetPosition());
  player.moveAgent()->LookTo(place.GetForward());
  return walk;
}

void TransferPlatform::ShowEnd() {
  // Released at the end, also after an error.
  const auto darkness = std::exchange(darkness_, nullptr);
  GuardStep(*this, [&] {
    const auto* const lightmaps =
        reloadLightMap ? reloadLightMap->GetComponent<PrefabLightmapData>() : nullptr;
    if (lightmaps) lightmaps->UseLightMap();
    if (MainCamera::current) MainCamera::current->ResetToInitPosition();
  });
}

void TransferPlatform::Complete() {
  isRunning_ = false;
  for (const auto& fighter : std::vector(Battlefield::current->GetFightableCharacters())) {
    if (fighter) fighter->ClearProjectiles();
  }
  // Take the pause out of `pause_` first: the callback may start the next transfer, which stores its own
  // there.
  auto pause = std::exchange(pause_, nullptr);
  if (const auto completed = std::exchange(onCompleted_, {})) completed();
  pause.reset();
  if (Room::current && !isRunning_) Room::current->status.SetFreePicking(false);
  core::Messenger::Broadcast(MessengerEvents::ON_TRANSFER_COMPLETED, currentScene.Get());
}

void TransferPlatform::OnStageOver() {
  isRunning_ = false;
  darkness_.reset();
}

void TransferPlatform::OnDestroyed() {
  const bool wasRunning = isRunning_;
  OnStageOver();
  // Complete the transfer without moving the players: this ends the match's pause in this tick. If the
  // transfer's room is over, there is nothing left to complete.
  if (wasRunning && room_ && room_ == Room::current) Complete();
}

}  // namespace battle
