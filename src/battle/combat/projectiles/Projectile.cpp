#include "battle/combat/projectiles/Projectile.h"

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

}  // namespace

void Projectile::Describe(engine::TypeBuilder<Projectile>& type) {
  type.Base<GameplayObject>();
}

void Projectile::OnDestroyed() {
  ClearStateGlobalAction();
  GameplayObject::OnDestroyed();
}

void Projectile::OnDespawned(engine::ObjectPool& pool) {
  ClearStateGlobalAction();
  GameplayObject::OnDespawned(pool);
}

void Projectile::PreloadStateProjectilePrefab() {
  engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::PROJECTILE);
  if (!pool || !GameGlobalSettings::Instance) return;
  std::vector<const engine::SceneObject*> launched;
  CollectLaunched(&GetSceneObject(), launched);
  for (const engine::SceneObject* const original : launched) {
    pool->Preload(original,
                  GameGlobalSettings::Instance->resourceOptions.maxAmountToPreloadPerProjectileType);
  }
}

void Projectile::CollectLaunched(const engine::SceneObject* projectile,
                                 std::vector<const engine::SceneObject*>& found) {
  const auto* const machine = projectile ? projectile->GetComponent<AIBehaviors>() : nullptr;
  if (!machine || !projectile->GetComponent<Projectile>()) return;
  for (const auto& state : machine->states) {
    const ProjectilePreload* const preload = engine::As<ProjectilePreload>(state.Get());
    if (!preload || !preload->IsFlight()) return;
    std::vector<const engine::SceneObject*> children;
    preload->CollectProjectiles(children);
    for (const engine::SceneObject* const child : children) {
      if (child) {
        found.push_back(child);
      } else {
        engine::Log::Error(
            "{0} PreloadStateProjectilePrefab {1} state info.projectile null in batchProjectiles",
            projectile->GetName(), state->name);
      }
    }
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
