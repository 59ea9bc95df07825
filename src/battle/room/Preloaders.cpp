/*
 * Loads a room's resources ahead of use and fills object pools with copies, so that spawning
 * needn't wait for them. The loaders of lists pass their entries to `ForAll`, which calls
 * `completed` after the last `done`. One entry may be a chain of loads, such as a character, the
 * animations of its AI templates and then its robot AI. So each path through a chain has to end in
 * one `done`, also when a resource is missing. Weapons and scrolls collect effect names in a
 * shared `FXNames` along the way, as input for `LoadFXs`.
 */
#include "battle/room/Preloaders.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/actors/loaders/ExternalAILoader.h"
#include "battle/actors/loaders/PlayerAnimationLoader.h"
#include "battle/actors/loaders/SubordinateLoader.h"
#include "battle/data/GameLayer.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Player.h"
#include "battle/room/Room.h"
#include "battle/room/ports/LocalClient.h"
#include "core/Async.h"
#include "engine/Guard.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"

namespace battle::Preloaders {

using core::Async;
using engine::Log;
using engine::ObjectPool;
using engine::SceneObject;
using VTPackSystem::ResourceManager;
using VTPackSystem::ResourceType;

namespace {

constexpr int kParallelLoads = 10;

// Calls `load(entry, done)` for each entry, `parallel` at a time.
template <class Entries, class Load>
void ForAll(const Entries& entries, Load load, const Completed& completed, int parallel = kParallelLoads) {
  // Entries never report an error to `Parallel`: a missing resource counts as done, so it doesn't
  // keep the other entries from loading.
  Async::Parallel(
      entries, [load](const auto& entry, Async::Callback done) { load(entry, [done] { done(nullptr); }); },
      [completed](Async::Error) {
        if (completed) completed();
      },
      parallel);
}

// Loads a resource for this room. `InThisRoom` drops an answer that arrives after the room's end: it would
// fill the next room's pools.
void Load(const std::string& name, ResourceType type, std::function<void(SceneObject*)> loaded) {
  // Answers at once with null, so that the caller's chain still reaches its `done`.
  if (!ResourceManager::isValid()) return loaded(nullptr);
  ResourceManager::Instance->LoadResourceGameObject(name, type,
                                                    ResourceManager::InThisRoom(std::move(loaded)));
}

void FillPool(const char* pool, const SceneObject* original, int32_t count) {
  ObjectPool* const found = ObjectPool::Find(pool);
  // Without the pool, or with a count of 0 or less, the resource is loaded but no copies are made.
  if (found && count > 0) found->Preload(original, count);
}

const GameGlobalSettings::ResourceOptions& GetLimits() {
  return GameGlobalSettings::GetPart(&GameGlobalSettings::resourceOptions);
}

void CacheForPreload(const SceneObject& original) {
  Character* const character = original.GetComponent<Character>();
  if (character && Room::current) Room::current->CacheCharacterToPreload(*character);
}

// Loads the animations that an AI template has for new players and for the careers (character classes) of the
// players in the room.
void LoadAnimations(const SceneObject* ai, const Completed& completed) {
  // A set, so that players with the same career cause one load. It stays empty if the template has
  // no `PlayerAnimationLoader` or there is no room; `completed` is called all the same.
  std::set<std::string> names;
  const auto* const loader = ai ? ai->GetComponent<PlayerAnimationLoader>() : nullptr;
  if (loader && Room::current) {
    // A default `PlayerData` stands for players who have yet to join.
    names.insert(loader->GetAnimationPrefab(PlayerData().careerID));
    std::vector<BattleObjectRef> players;
    Room::current->GetObjects(BattleList::Players, players);
    for (const BattleObjectRef& ref : players) {
      // The cast relies on `BattleList::Players` holding nothing but `Player` components.
      const auto& player = static_cast<const Player&>(*ref.component);
      names.insert(loader->GetAnimationPrefab(player.playerData.careerID));
    }
  }
  names.erase("");
  const auto load = [](const std::string& name, const Completed& done) {
    Load(name, ResourceType::Animation, [done](SceneObject*) { done(); });
  };
  ForAll(names, load, completed);
}

// The template of a character, then those of the followers that come with it.
std::vector<const SceneObject*> WithFollowers(const SceneObject& character) {
  std::vector<const SceneObject*> all{&character};
  // Goes by index because `all` grows during the loop, which would invalidate iterators. Followers
  // of followers are thus found too. The search for duplicates also ends cycles: if A brings B and
  // B brings A, the list stays A, B.
  for (size_t i = 0; i < all.size(); ++i) {
    const auto* const loader = all[i]->GetComponent<SubordinateLoader>();
    if (!loader) continue;
    for (const auto& follower : loader->subordiantes) {
      const SceneObject* const prefab = follower.prefab.Get();
      if (prefab && std::ranges::find(all, prefab) == all.end()) all.push_back(prefab);
    }
  }
  return all;
}

// Loads the animations of the AI templates that copies of the character and of its followers add when they
// are created. Otherwise the first spawn would wait for them.
void LoadAnimationsOfAIs(const SceneObject& character, const Completed& completed) {
  std::vector<ExternalAILoader::Template> templates;
  for (const SceneObject* const original : WithFollowers(character)) {
    const auto* const loader = original->GetComponent<ExternalAILoader>();
    if (!loader) continue;
    // An unset template does no harm here: `LoadAnimations` accepts null and completes without
    // loading anything.
    templates.push_back(loader->exclusiveAIProvider);
    for (const auto* const list :
         {&loader->cooperatedAIProviders, &loader->cooperatedAIRandomStateProviders}) {
      templates.insert(templates.end(), list->begin(), list->end());
    }
  }
  const auto load = [](const ExternalAILoader::Template& ai, const Completed& done) {
    LoadAnimations(ai.Get(), done);
  };
  ForAll(templates, load, completed);
}

}  // namespace

void PreloadMonsterInfo::From(const TableRow& row) {
  using Self = PreloadMonsterInfo;
  row.Read<&Self::monsterID, &Self::count>(*this);
}

void PreloadFoodInfo::From(const TableRow& row) {
  using Self = PreloadFoodInfo;
  row.Read<&Self::foodID, &Self::count>(*this);
}

// ---- Characters

void LoadRobotAI(const Completed& completed) {
  Load("RobotAI", ResourceType::RobotAI, [completed](SceneObject*) { completed(); });
}

void LoadMonsters(const std::vector<PreloadMonsterInfo>& infos, const Completed& completed) {
  const auto load = [](const PreloadMonsterInfo& info, const Completed& done) {
    const std::string* const found = MonsterDataManager::GetMonsterPrefab(info.monsterID);
    if (!found || found->empty()) return done();
    // A copy, as the answer may arrive after this function has returned.
    const std::string name = *found;
    Load(name, ResourceType::Character, [info, name, done](SceneObject* original) {
      if (!original) {
        Log::Error("Failed to preload with monsterID [{0}] as its prefab [{1}] is not existent",
                   info.monsterID, name);
        return done();
      }
      // Comes before the pool is filled, so the room knows the original even if no copy is made.
      CacheForPreload(*original);
      // The limit cuts only the copies in the pool: with a count of 30 and a limit of 10, 10 are
      // made.
      FillPool(PoolKey::MONSTER, original,
               std::min(info.count, GetLimits().maxAmountToPreloadPerMonsterType));
      // Hands `done` on, so the monster counts as loaded only when the animations of its
      // followers' AI templates are there too.
      LoadAnimationsOfAIs(*original, done);
    });
  };
  ForAll(infos, load, completed);
}

void LoadCreatures(const std::vector<std::pair<std::string, int32_t>>& counts, const std::string& robotAIRes,
                   const Completed& completed) {
  const auto load = [robotAIRes](const std::pair<std::string, int32_t>& entry, const Completed& done) {
    Load(entry.first, ResourceType::Character, [entry, robotAIRes, done](SceneObject* original) {
      if (!original) {
        Log::Error("Failed to preload with creature [{0}] is not existent", entry.first);
        return done();
      }
      CacheForPreload(*original);
      auto* const player = original->GetComponent<Player>();
      // Only players use a robot AI. For any other creature `robotAI` below stays empty, and the
      // chain ends after the animations.
      if (player && Room::current) Room::current->UseRobotAI(*player, robotAIRes);
      // At least one copy, even if the caller counted 0.
      FillPool(PoolKey::CREATURE, original, std::max(1, entry.second));
      const std::string robotAI = player ? player->GetRobotAIName(robotAIRes) : "";
      LoadAnimationsOfAIs(*original, [robotAI, done] {
        if (robotAI.empty()) return done();
        Load(robotAI, ResourceType::RobotAI, [done](SceneObject*) { done(); });
      });
    });
  };
  // Starts all creatures at once instead of `kParallelLoads` at a time. The lower bound keeps the
  // limit at 1 for an empty list.
  ForAll(counts, load, completed, std::max(1, static_cast<int>(counts.size())));
}

// ---- Food and rewards

void LoadFoods(const std::vector<PreloadFoodInfo>& infos, const Completed& completed) {
  const auto load = [](const PreloadFoodInfo& info, const Completed& done) {
    const FoodData* const data = FoodDataManager::GetFoodData(info.foodID);
    if (!data || data->prefab.empty()) return done();
    // `KillFood` is exempt from the limit and gets the full count. With a count of 50 and a limit
    // of 20, any other type gets 20 copies.
    const bool capped = data->foodType != EFoodType::KillFood;
    const int32_t count =
        capped ? std::min(info.count, GetLimits().maxAmountToPreloadPerFoodType) : info.count;
    // Keeps the prefab name by value for the message, so the answer doesn't depend on `data`.
    Load(data->prefab, ResourceType::Reward, [info, count, name = data->prefab, done](SceneObject* original) {
      if (original) {
        FillPool(PoolKey::FOOD, original, count);
      } else {
        Log::Error("Failed to preload with foodID [{0}] as its prefab [{1}] is not existent", info.foodID,
                   name);
      }
      done();
    });
  };
  ForAll(infos, load, completed);
}

void LoadRewards(const Completed& completed) {
  using Info = GameGlobalSettings::RewardOptions::RewardPreloadInfo;
  const auto load = [](const Info& info, const Completed& done) {
    // Unlike the loaders above, skips the load altogether if no copies are wanted.
    if (info.preloadCount <= 0 || info.prefabName.empty()) return done();
    Load(info.prefabName, ResourceType::Reward, [info, done](SceneObject* original) {
      if (original) FillPool(PoolKey::REWARD, original, info.preloadCount);
      done();
    });
  };
  const auto& settings = GameGlobalSettings::Instance;
  // Without settings the list is empty, and `completed` still follows.
  ForAll(settings ? settings->rewardOptions.preloadInfos : std::vector<Info>(), load, completed);
}

// ---- Weapons and scrolls: projectiles and effects of their attacks

namespace {

// Lets each state of a weapon or scroll AI prepare its projectiles and add its effects to
// `fxNames`. The effects themselves aren't loaded here.
void PreloadStates(const SceneObject* ai, FXNames& fxNames) {
  if (!ai) return;
  for (const CharacterBaseState* const own : GetCharacterStates(*ai)) {
    own->PreloadProjectileInfo();
    own->CollectPreloadFXs(fxNames);
  }
}

template <class Data>
void LoadEquipment(const std::vector<const Data*>& all, const char* kind, std::shared_ptr<FXNames> fxNames,
                   const Completed& completed) {
  // `kind` also picks the name for the log: "weapon" starts with w, so anything else counts as a
  // scroll.
  const std::string preloader = kind[0] == 'w' ? "WeaponPreloader" : "ScrollPreloader";
  // Captures by value, as the steps run after `LoadEquipment` has returned. Each copy shares
  // ownership of `fxNames`, which keeps the set alive until the last answer.
  const auto load = [=](const Data* data, const Completed& done) {
    // Logs the empty field and finishes the entry, so callers must return right after it, or
    // `done` would be called twice.
    const auto missing = [=](const char* what) {
      Log::Error("{0} Preload {1}:{2} {1}Data.{3} empty", preloader, kind, data->name, what);
      done();
    };
    if (data->prefab.empty()) return missing("prefab");
    Load(data->prefab, ResourceType::Equipment, [=](SceneObject*) {
      // Checked only now, so equipment without an AI still has its prefab loaded.
      if (data->aiName.empty()) return missing("aiName");
      Load(data->aiName, ResourceType::WeaponAI, [=](SceneObject* ai) {
        // Both calls accept a null `ai`, so an AI that failed to load needs no branch of its own.
        PreloadStates(ai, *fxNames);
        LoadAnimations(ai, done);
      });
    });
  };
  ForAll(all, load, completed);
}

// Loads dropped weapons and the weapon box. If one were missing in the tick that spawns it, this client would
// differ from the others.
void LoadDrops(const Completed& completed) {
  std::set<std::string> names;
  for (const WeaponData* const weapon : WeaponDataManager::GetAllWeapons()) names.insert(weapon->dropPrefab);
  // Weapons without a drop prefab add an empty name to the set.
  names.erase("");
  // The box is needed only if some weapon can drop.
  if (!names.empty()) names.insert(Room::WeaponBoxUrl);
  const auto load = [](const std::string& name, const Completed& done) {
    Load(name, ResourceType::Equipment, [done](SceneObject*) { done(); });
  };
  ForAll(names, load, completed);
}

}  // namespace

void LoadWeapons(std::shared_ptr<FXNames> fxNames, const Completed& completed) {
  // The drops start after the last weapon is done, and `completed` waits for both.
  LoadEquipment(WeaponDataManager::GetAllWeapons(), "weapon", std::move(fxNames),
                [completed] { LoadDrops(completed); });
}

void LoadScrolls(std::shared_ptr<FXNames> fxNames, const Completed& completed) {
  LoadEquipment(ScrollDataManager::GetAllScrollData(), "scroll", std::move(fxNames), completed);
}

// ---- Effects

void LoadFXs(const FXNames& names, const Completed& completed) {
  constexpr int32_t kCopies = 10;
  const auto load = [](const std::string& name, const Completed& done) {
    if (name.empty()) return done();
    Load(name, ResourceType::Effect, [done](SceneObject* original) {
      // With pooled effects the pool keeps `kCopies` ready; otherwise the client prepares the
      // original itself. In both cases `done` follows, as it does for an effect that wasn't found.
      if (original && LocalClient::current->IsFXPooled()) {
        if (ObjectPool* const pool = ObjectPool::Find(PoolKey::FX)) pool->KeepReady(original, kCopies);
      } else if (original) {
        engine::Guard(original->GetTransform(), [&] { LocalClient::current->PreloadFX(*original); });
      }
      done();
    });
  };
  // Starts all effects at once, with the same lower bound as for creatures.
  ForAll(names, load, completed, std::max(1, static_cast<int>(names.size())));
}

}  // namespace battle::Preloaders
