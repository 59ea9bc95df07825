#include "battle/stage/TransferPlatform.h"

#include "battle/fighters/ports/MainCamera.h"
#include "battle/room/Room.h"
#include "battle/stage/props/Lightmaps.h"
#include "core/Messenger.h"
#include "math/LMathExtension.h"
#include "script_bridge/slots/LuaFunctionHelper.h"

namespace battle {

using Lockstep::Math::LMathExtension;

void TransferPlatform::OnEnabled() {
  Listen("OnReceiveCustomRoomMessage", &TransferPlatform::OnReceiveCustomRoomMessage);
}

void TransferPlatform::OnDisabled() {
  StopListening("OnReceiveCustomRoomMessage", &TransferPlatform::OnReceiveCustomRoomMessage);
}

void TransferPlatform::OnReceiveCustomRoomMessage(const CustomRoomMessage& message) {
  if (message.type == "TransferCommand" && message.message == GetSceneObject().GetName()) OnActive(true, {});
}

void TransferPlatform::OnActive(bool allTransfer, std::function<void()> onFinish) {
  Room* const room = Room::current.Get();
  if (!room) return;
  // Nobody stays locked for one that another overtakes.
  if (running_ != 0) Complete();
  running_ = ++count_;
  onCompleted = std::move(onFinish);
  room->Pause();
  room->status.SetFreePicking(true);
  room->DestroyAllPuppet();
  const int32_t who = allTransfer ? 0 : battleValues.selfPlayerID;
  const auto dark = [name = GetSceneObject().GetName(), number = running_, who] {
    if (!Room::current) return;
    Room::current->SendStageChange(
        kChange, engine::Format("{0},{1},{2}", name, number, who),
        engine::Json::Object({{"platform", name}, {"number", number}, {"player", who}}));
  };
  if (LuaFunctionHelper::FadeInBlackScreen) {
    LuaFunctionHelper::FadeInBlackScreen(dark);
  } else {
    dark();
  }
}

void TransferPlatform::OnChange(const engine::Json& values) {
  const engine::SceneObject* const object =
      Room::current ? Room::current->FindSceneObject(values["platform"].ToText()) : nullptr;
  auto* const platform = object ? object->GetComponent<TransferPlatform>() : nullptr;
  if (!platform) return;
  const int32_t who = values["player"].ToInt32();
  Player* const player = World::Get().GetPlayer(who);
  if (who == 0 || player) platform->Transfer(player);
  // Else others were ready first.
  if (platform->running_ == values["number"].ToInt32()) platform->Complete();
}

void TransferPlatform::Transfer(Player* player) {
  BaseRoom::Refs<Player> players = World::Get().GetRealPlayers();
  if (player) {
    const auto index = std::ranges::find(players, player) - players.begin();
    return TransferToDest(*player, static_cast<size_t>(index));
  }
  std::ranges::stable_sort(players, {}, [](const auto& one) { return one->playerID(); });
  for (size_t i = 0; i < players.size(); ++i) {
    if (players[i]) TransferToDest(*players[i], i);
  }
}

void TransferPlatform::TransferToDest(Player& player, size_t index) const {
  const size_t count = GetTransform().GetChildCount();
  const engine::Transform& place =
      count == 0 ? GetTransform() : GetTransform().GetChild(std::min(index, count - 1));
  if (!player.moveAgent()) return;
  player.moveAgent()->Teleport(LMathExtension::ToLVector3(place.GetPosition()));
  player.moveAgent()->LookTo(LMathExtension::ToLVector3(place.GetForward()));
}

void TransferPlatform::Complete() {
  running_ = 0;
  const auto* const lightmaps = reloadLightMap ? reloadLightMap->GetComponent<PrefabLightmapData>() : nullptr;
  if (lightmaps) lightmaps->UseLightMap();
  if (MainCamera::current) MainCamera::current->ResetToInitPosition();
  if (LuaFunctionHelper::FadeOutBlackScreen) LuaFunctionHelper::FadeOutBlackScreen({});
  for (const auto& fighter : std::vector(World::Get().GetFightableCharacters())) {
    if (fighter) fighter->ClearProjectiles();
  }
  if (const auto completed = std::exchange(onCompleted, {})) completed();
  if (Room::current) {
    Room::current->Resume();
    Room::current->status.SetFreePicking(false);
  }
  core::Messenger::Broadcast("OnTransferCompleted", currentScene.Get());
}

void TransferPlatform::Describe(engine::TypeBuilder<TransferPlatform>& type) {
  type.Name("TransferPlatform").Base<Component>().Field("reloadLightMap", &TransferPlatform::reloadLightMap);
  type.Field("currentScene", &TransferPlatform::currentScene);
}

}  // namespace battle
