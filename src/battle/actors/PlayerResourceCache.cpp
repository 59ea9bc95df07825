/*
 * Two maps work together: one lists the resource names that each player's entry uses, the other
 * holds each prefab with the number of uses. Registering and unregistering only move these counts,
 * so a prefab whose count has dropped to 0 can still be found. `ClearInvalidCaches` has to be
 * called to drop expired entries and unused prefabs, as nothing here expires by itself.
 */
#include "battle/actors/PlayerResourceCache.h"

#include <map>

#include "battle/data/GameGlobalSettings.h"
#include "engine/World.h"

namespace battle {
namespace {

struct ResourceCache {
  engine::Ref<engine::SceneObject> prefab;
  int32_t refCount = 0;
};
// `std::less<>` allows a look-up by `string_view` without building a string.
std::map<std::string, ResourceCache, std::less<>> resourceCaches;

struct PlayerCache {
  double lifetime = 0;  // engine time at which the entry expires
  std::vector<std::string> resources;
};
std::map<int32_t, PlayerCache> playerCaches;

double NowSeconds() {
  return engine::Service<engine::World>().GetTime().now;
}

// Counts uses, not players: two weapons with the same resource add the name twice and raise the
// count by 2, and `ReleaseCache` lowers it by 2 again.
void Keep(PlayerCache& cache, const std::string& resName, const engine::Ref<engine::SceneObject>& prefab) {
  if (resName.empty() || !prefab) return;
  ResourceCache& resource = resourceCaches[resName];
  if (!resource.prefab) resource.prefab = prefab;
  ++resource.refCount;
  cache.resources.push_back(resName);
}

void ReleaseCache(PlayerCache& cache) {
  for (const std::string& resName : cache.resources) --resourceCaches[resName].refCount;
  cache.resources.clear();
}

}  // namespace

void PlayerResourceCache::RegisterCache(int32_t playerID, const CustomizationData& data) {
  PlayerCache& cache = playerCaches[playerID];
  // A resource used before and after goes from 1 to 0 and back to 1 here, without losing its
  // prefab.
  ReleaseCache(cache);
  cache.lifetime =
      NowSeconds() +
      GameGlobalSettings::GetPart(&GameGlobalSettings::resourceOptions).resourceCacheLifetimeInSec;
  for (const ResInfo* const part : {&data.head, &data.body, &data.face}) {
    Keep(cache, part->resName, part->prefab);
  }
  for (const WeaponInfo& weapon : data.weapons) Keep(cache, weapon.resName, weapon.prefab);
}

void PlayerResourceCache::UnregisterCache(int32_t playerID) {
  const auto found = playerCaches.find(playerID);
  if (found == playerCaches.end()) return;
  ReleaseCache(found->second);
  playerCaches.erase(found);
}

engine::SceneObject* PlayerResourceCache::GetResourcePrefab(std::string_view resName) {
  const auto found = resourceCaches.find(resName);
  return found == resourceCaches.end() ? nullptr : found->second.prefab.Get();
}

void PlayerResourceCache::ClearInvalidCaches() {
  const double now = NowSeconds();
  // Release before erasing, as the names needed to lower the counts are lost with the entries. The
  // prefabs come last, when the counts are final.
  for (auto& [playerID, cache] : playerCaches) {
    if (cache.lifetime < now) ReleaseCache(cache);
  }
  std::erase_if(playerCaches, [&](const auto& entry) { return entry.second.lifetime < now; });
  std::erase_if(resourceCaches, [](const auto& entry) { return entry.second.refCount <= 0; });
}

void PlayerResourceCache::ClearAll() {
  playerCaches.clear();
  // Empties the map before the loop, so that code run by `Destroy` can't change the map being
  // walked.
  for (const auto& [name, resource] : std::exchange(resourceCaches, {})) {
    if (resource.prefab) engine::Service<engine::World>().Destroy(*resource.prefab);
  }
}

}  // namespace battle
