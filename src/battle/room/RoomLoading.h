// Loads everything that the battle may need before it begins, so that all devices have it in the first tick.
#pragma once

#include <map>
#include <span>

#include "battle/fighters/Player.h"
#include "battle/room/Preloaders.h"

namespace battle {

class RoomLoading {
 public:
  using Completed = Preloaders::Completed;

  // `room` must outlive this object.
  explicit RoomLoading(const engine::Component& room) : room_(room) {}

  // Asks the server which monsters and food the stage's commands may spawn, then loads everything for the
  // battle. If that is done already, calls `completed` at once; an empty `completed` always loads again.
  void Preload(std::span<const int32_t> commandIDs, Completed completed);
  // Called with the server's answer to `Preload`.
  void OnReceiveRoomPreloadData(const engine::ScriptTable& data);
  // Registers a character whose projectiles and effects must be loaded before the battle.
  void CacheCharacterToPreload(Character& character);
  void UseRobotAI(Player& original, const std::string& robotAIRes);
  void ResetRobotAIs();
  // Finishes all pending loads and starts all new components. Called before the first tick, as devices load
  // at different speeds.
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
  // the AI names that `UseRobotAI` replaced in templates. `ResetRobotAIs` restores them, as templates outlive
  // the room.
  std::vector<std::pair<engine::Ref<Player>, std::string>> robotAIsBefore_;
  std::shared_ptr<Preloaders::FXNames> preloadWeaponFXs_ = std::make_shared<Preloaders::FXNames>();
};

}  // namespace battle
