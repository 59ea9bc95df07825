#include "battle/stage/TransferPlatform.h"

#include "battle/fighters/ports/MainCamera.h"
#include "battle/room/Room.h"
#include "core/Messenger.h"
#include "math/LMathExtension.h"
#include "script_bridge/slots/LuaFunctionHelper.h"

namespace battle {

using Lockstep::Math::LMathExtension;

void TransferPlatform::Begin(std::function<void()> dark) {
  if (Room::current) {
    Room::current->Pause();
    Room::current->status.SetFreePicking(true);
    Room::current->DestroyAllPuppet();
  }
  if (LuaFunctionHelper::FadeInBlackScreen) {
    LuaFunctionHelper::FadeInBlackScreen(std::move(dark));
  } else {
    dark();
  }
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
  if (MainCamera::current) MainCamera::current->ResetToInitPosition();
  if (LuaFunctionHelper::FadeOutBlackScreen) LuaFunctionHelper::FadeOutBlackScreen({});
  for (const auto& fighter : std::vector(World::Get().GetFightableCharacters())) {
    if (fighter) fighter->ClearProjectiles();
  }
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
