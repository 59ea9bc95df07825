/*
 * Prepares what a projectile template will need before it is launched, and clears a projectile's
 * global action when it ends. Both preparations walk from template to template through the states
 * that implement `ProjectilePreload`. The effect search descends through all such states and
 * gathers names, while the pool search follows only the leading flight states and fills the pool
 * copy by copy. Each keeps a record of the templates it has met, so that cycles of launches come
 * to an end.
 */
#include "battle/combat/projectiles/Projectile.h"

#include <algorithm>

#include "battle/combat/projectiles/ProjectilePreload.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

// `visited` ends the recursion: a template may launch itself, directly or through others.
void Collect(const engine::SceneObject* projectile, std::set<std::string>& names,
             std::set<const engine::SceneObject*>& visited) {
  const auto* const machine = projectile ? projectile->GetComponent<AIBehaviors>() : nullptr;
  // The machine is null for a null projectile too, so this test also protects the call after it.
  // That is why `children` may hold nulls.
  if (!machine || !projectile->GetComponent<Projectile>() || !visited.insert(projectile).second) return;
  for (const auto& state : machine->states) {
    const ProjectilePreload* const preload = engine::As<ProjectilePreload>(state.Get());
    if (!preload) continue;
    preload->CollectFXs(names);
    std::vector<const engine::SceneObject*> children;
    preload->CollectProjectiles(children);
    for (const engine::SceneObject* const child : children) Collect(child, names, visited);
  }
}

// Adds the templates that the flight states at the start of the machine launch, unless they are in `all`.
void AddLaunched(const engine::SceneObject& projectile, std::vector<const engine::SceneObject*>& all) {
  const auto* const machine = projectile.GetComponent<AIBehaviors>();
  if (!machine || !projectile.GetComponent<Projectile>()) return;
  for (const auto& state : machine->states) {
    const ProjectilePreload* const preload = engine::As<ProjectilePreload>(state.Get());
    // Returns instead of skipping: with the states flight, flight, end, flight, only the launches
    // of the first two are added.
    if (!preload || !preload->IsFlight()) return;
    std::vector<const engine::SceneObject*> launched;
    preload->CollectProjectiles(launched);
    for (const engine::SceneObject* const one : launched) {
      if (!one) {
        engine::Log::Error(
            "{0} PreloadStateProjectilePrefab {1} state info.projectile null in batchProjectiles",
            projectile.GetName(), state->name);
      } else if (std::ranges::find(all, one) == all.end()) {
        all.push_back(one);
      }
    }
  }
}

}  // namespace

void Projectile::Describe(engine::TypeBuilder<Projectile>& type) {
  type.Base<GameplayObject>();
}

void Projectile::OnDestroyed() {
  // A projectile can end by destruction or by going back to its pool, so both hooks clear the
  // action.
  ClearStateGlobalAction();
  GameplayObject::OnDestroyed();
}

void Projectile::OnDespawned(engine::ObjectPool& pool) {
  ClearStateGlobalAction();
  GameplayObject::OnDespawned(pool);
}

void Projectile::PreloadProjectilePrefab(const engine::SceneObject* projectile) {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::PROJECTILE);
  if (!projectile || !pool) return;
  const auto& limits = GameGlobalSettings::GetPart(&GameGlobalSettings::resourceOptions);
  std::vector<const engine::SceneObject*> all{projectile};
  // `all` grows inside the loop, so it is walked by index; iterators would break when it
  // reallocates. If A launches B, and B launches A and C, the list becomes A, B, C and each is
  // preloaded once.
  for (size_t i = 0; i < all.size(); ++i) {
    pool->Preload(all[i], limits.maxAmountToPreloadPerProjectileType);
    AddLaunched(*all[i], all);
  }
}

void Projectile::CollectPreloadFXInfos(std::set<std::string>& names) const {
  CollectPreloadFXInfos(&GetSceneObject(), names);
}

void Projectile::CollectPreloadFXInfos(const engine::SceneObject* projectile, std::set<std::string>& names) {
  std::set<const engine::SceneObject*> visited;
  Collect(projectile, names, visited);
}

}  // namespace battle
