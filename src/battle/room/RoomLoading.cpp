/*
 * Loads a battle in one chain of steps that run one after another, because later steps use what
 * earlier ones have gathered. A preload request goes out through the scripts, the answer comes
 * back in a separate call and fills the monster and food lists, and then the chain starts. If the
 * request can't be made, the chain starts at once with the lists as they stand. The last step sets
 * the finished flag and calls the one stored callback. Characters must be registered before the
 * chain reaches the projectile and effect steps, which go through them.
 */
#include "battle/room/RoomLoading.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/fighters/CharacterBaseState.h"
#include "core/Async.h"
#include "core/ScriptTableAccess.h"
#include "engine/Guard.h"
#include "engine/World.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

// ---- Preload data from the server

void RoomLoading::Preload(std::span<const int32_t> commandIDs, Completed completed) {
  onPreloadCompleted_ = std::move(completed);
  // Only one callback is stored, so a later call replaces one that is still waiting.
  if (!onPreloadCompleted_ || !reloadComplated_) return RequestPreloadData(commandIDs);
  // The member is emptied before the call, so the callback may start another `Preload` without
  // losing the new callback.
  std::exchange(onPreloadCompleted_, {})();
}

void RoomLoading::RequestPreloadData(std::span<const int32_t> commandIDs) {
  // Cleared before asking, so a `Preload` during the loading doesn't report completion at once.
  reloadComplated_ = false;
  if (!script_slots::LuaFunctionHelper::PreloadRoomData) {
    engine::Log::Error("Scripts can't ask what the room needs: LuaFunctionHelper.PreloadRoomData is not set");
    return HandlePreloadImpl();
  }
  engine::Json ids = engine::Json::Array();
  for (const int32_t id : commandIDs) ids.Elements().Add(id);
  const auto ask = [&] {
    // The reply handler stays empty because `OnReceiveRoomPreloadData` takes the answer and
    // continues from there.
    script_slots::LuaFunctionHelper::PreloadRoomData("room.roomHandler.requestPreloadData",
                                                     engine::Json::Object({{"commandIDs", std::move(ids)}}),
                                                     [](int32_t, engine::ScriptTable) {});
  };
  if (!engine::Guard("What the room needs", ask)) HandlePreloadImpl();
}

void RoomLoading::OnReceiveRoomPreloadData(const engine::ScriptTable& data) {
  const TableRow row(data);
  row.ReadArray("preloadMonsterInfos", preloadMonsterInfos_);
  row.ReadArray("preloadFoodInfos", preloadFoodInfos_);
  HandlePreloadImpl();
}

void RoomLoading::UseRobotAI(Player& original, const std::string& robotAIRes) {
  // Only the first replacement notes the old name. If "A" becomes "B" and then "C", the entry
  // still says "A", which is what the reset must bring back.
  const bool isKnown =
      std::ranges::any_of(robotAIsBefore_, [&](const auto& entry) { return entry.first == &original; });
  if (!isKnown) robotAIsBefore_.emplace_back(&original, original.robotAIRes);
  original.robotAIRes = robotAIRes;
}

void RoomLoading::ResetRobotAIs() {
  // Taking the list out leaves it empty, so a second reset changes nothing.
  for (const auto& [original, before] : std::exchange(robotAIsBefore_, {})) {
    if (original) original->robotAIRes = before;
  }
}

void RoomLoading::CacheCharacterToPreload(Character& character) {
  const std::string& name = character.GetSceneObject().GetName();
  // "Hero(Clone)" is kept as "Hero". A name without the suffix stays whole, as `find` then gives
  // `npos`. The first character of a name stays registered until its reference becomes empty.
  engine::Ref<Character>& kept = charToPreload_[name.substr(0, name.find("(Clone)"))];
  if (!kept) kept = &character;
}

// ---- Loading

void RoomLoading::HandlePreloadImpl() {
  using Done = Preloaders::Completed;
  using Step = std::function<void(const Done&)>;
  // First finish the loads that were requested earlier: some devices have completed them, others haven't.
  // Load characters next, as later steps load the projectiles and effects that the characters use.
  const std::vector<Step> steps = {
      [](const Done& done) {
        if (!VTPackSystem::ResourceManager::isValid()) return done();
        VTPackSystem::ResourceManager::Instance->AfterLoadsForBattle(done);
      },
      [this](const Done& done) { PreloadCreatures(done); },
      [](const Done& done) { Preloaders::LoadRobotAI(done); },
      [this](const Done& done) { Preloaders::LoadMonsters(preloadMonsterInfos_, done); },
      [this](const Done& done) { PreloadFoods(done); },
      [this](const Done& done) { Preloaders::LoadWeapons(preloadWeaponFXs_, done); },
      [this](const Done& done) { Preloaders::LoadScrolls(preloadWeaponFXs_, done); },
      [this](const Done& done) {
        for (const auto& [name, character] : charToPreload_) {
          if (character) character->PreloadProjectileInfos();
        }
        done();
      },
      [](const Done& done) { Preloaders::LoadRewards(done); },
      [this](const Done& done) { PreloadFXs(done); }};
  // `room` is weak, as loads may finish after the room's end.
  const engine::Ref<const engine::Component> room(&room_);
  core::Async::Waterfall(
      steps,
      [room](const Step& step, core::Async::Callback next) {
        // Once the room is gone, `next` is not called, so the chain stops here and no further step
        // touches the members.
        if (room) step([next] { next(nullptr); });
      },
      [this, room](core::Async::Error) {
        if (room) OnPreloaded();
      });
}

void RoomLoading::OnPreloaded() {
  reloadComplated_ = true;
  // The flag is already set here, so a `Preload` with a callback from inside this callback
  // completes at once.
  if (const Completed completed = std::exchange(onPreloadCompleted_, {})) completed();
}

// A failing script function is logged, and loading goes on without its answer.
engine::ScriptTable RoomLoading::AskScripts(const engine::Delegate<engine::Value()>& question) const {
  engine::ScriptTable answer;
  if (question) engine::Guard(room_, [&] { answer = script_slots::LuaFunctionHelper::TableOf(question()); });
  return answer;
}

void RoomLoading::PreloadCreatures(const Completed& completed) {
  const TableRow info(AskScripts(script_slots::LuaFunctionHelper::GetCreaturePreloadInfo));
  struct Entry {
    std::string name;
    int32_t count = 0;
    void From(const TableRow& row) {
      using Self = Entry;
      row.Read("pbName", name);
      row.Read<&Self::count>(*this);
    }
  };
  std::vector<Entry> entries;
  info.ReadArray("resultPrefabs", entries);
  std::vector<std::pair<std::string, int32_t>> counts;
  for (const Entry& entry : entries) {
    // Keeps the first count of each name and the order of the list: A 2, B 1, A 5 becomes A 2, B
    // 1.
    const auto same = std::ranges::find(counts, entry.name, &std::pair<std::string, int32_t>::first);
    if (!entry.name.empty() && same == counts.end()) counts.emplace_back(entry.name, entry.count);
  }
  std::string robotAIRes;
  info.Read("robotAIRes", robotAIRes);
  Preloaders::LoadCreatures(counts, robotAIRes, completed);
}

void RoomLoading::PreloadFoods(const Completed& completed) {
  constexpr int32_t kKillFoods = 50;
  // Works on a copy, or the kill foods would be appended to the member again with each load.
  auto infos = preloadFoodInfos_;
  for (const FoodData* const food : FoodDataManager::GetAllFoodByType(EFoodType::KillFood)) {
    infos.push_back({food->foodID, kKillFoods});
  }
  Preloaders::LoadFoods(infos, completed);
}

void RoomLoading::PreloadFXs(const Completed& completed) {
  // Copied only now, after the weapon and scroll steps that were given the shared set. The names
  // added below stay out of that set.
  Preloaders::FXNames names = *preloadWeaponFXs_;
  for (const auto& [name, character] : charToPreload_) {
    if (character) character->CollectPreloadFXInfos(names);
  }
  const engine::ScriptTable list = AskScripts(script_slots::LuaFunctionHelper::GetCreatureFxs);
  // Script tables count from 1. Without an answer the loop doesn't run, and entries that aren't
  // text are skipped.
  for (int64_t i = 1; list && i <= list->Length(); ++i) {
    const engine::Value name = list->Get(i);
    if (const auto* const text = name.Find<std::string>()) names.insert(*text);
  }
  if (GameGlobalSettings::Instance) {
    const auto& factions = GameGlobalSettings::Instance->characterOptions.factionEffects;
    names.insert(factions.selfFactionEffect);
    names.insert(factions.friendFactionEffect);
    names.insert(factions.oppoFactionEffect);
  }
  // Done once after all sources have added their names, as each of them may hold an empty one.
  names.erase("");
  Preloaders::LoadFXs(names, completed);
}

void RoomLoading::CompleteLoads() {
  const auto complete = [] {
    return VTPackSystem::ResourceManager::isValid() &&
           VTPackSystem::ResourceManager::Instance->CompleteForBattle();
  };
  // Finished loads may bring new components, so the world settles again after each round that
  // completed something. It settles at least once, even without a resource manager.
  do {
    engine::Service<engine::World>().Settle();
  } while (complete());
}

}  // namespace battle
