// How a room loads: everything that the battle may need, asked for before it begins and there in its first
// tick, on each device alike.
#pragma once

#include <map>
#include <span>

#include "battle/fighters/Player.h"
#include "battle/room/Preloaders.h"

namespace battle {

class RoomLoading {
 public:
  using Completed = Preloaders::Completed;

  // It belongs to the room.
  explicit RoomLoading(const engine::Component& room) : room_(room) {}

  // Asks the server what else these commands bring, then loads it all. Without a callback it loads anew.
  void Preload(std::span<const int32_t> commandIDs, Completed completed);
  // The server's list.
  void OnReceiveRoomPreloadData(const engine::ScriptTable& data);
  // What this character launches and shows is loaded, too.
  void CacheCharacterToPreload(Character& character);
  void UseRobotAI(Player& original, const std::string& robotAIRes);
  void ResetRobotAIs();
  // How much has loaded by now differs between devices: all that was asked for, or starts with the scene, is
  // there from now on.
  static void CompleteLoads();

 private:
  void RequestPreloadData(std::span<const int32_t> commandIDs);
  engine::ScriptTable AskScripts(const engine::Delegate<engine::Value()>& question) const;
  void HandlePreloadImpl();
  void PreloadCreatures(const Completed& completed);
  void PreloadFoods(const Completed& completed);
  void PreloadFXs(const Completed& completed);
  void OnPreloaded();

  const engine::Component& room_;
  Completed onPreloadCompleted_;
  bool reloadComplated_ = false;
  std::vector<Preloaders::PreloadMonsterInfo> preloadMonsterInfos_;
  std::vector<Preloaders::PreloadFoodInfo> preloadFoodInfos_;
  std::map<std::string, engine::Ref<Character>> charToPreload_;
  // Templates outlive the room, so each gets back what designers set.
  std::vector<std::pair<engine::Ref<Player>, std::string>> robotAIsBefore_;
  std::shared_ptr<Preloaders::FXNames> preloadWeaponFXs_ = std::make_shared<Preloaders::FXNames>();
};

}  // namespace battle
