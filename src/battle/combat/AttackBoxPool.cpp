/*
 * Lends out cube and sphere attack boxes from one engine pool, using the templates in the global
 * settings. Between Init and Uninit the static `pool_` points to that pool; outside of that time,
 * spawning returns null and unspawning does nothing.
 */
#include "battle/combat/AttackBoxPool.h"

#include "battle/data/GameGlobalSettings.h"
#include "engine/base/Log.h"

namespace battle {
namespace {

// The member pointer selects the cube or the sphere, so both share the test for missing settings.
const engine::SceneObject* FindTemplate(
    engine::Ref<engine::SceneObject> GameGlobalSettings::CharacterOptions::*box) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  return settings ? (settings->characterOptions.*box).Get() : nullptr;
}

}  // namespace

void AttackBoxPool::Init(engine::ObjectPool& pool) {
  using Options = GameGlobalSettings::CharacterOptions;
  pool_ = &pool;
  if (const auto* const cube = FindTemplate(&Options::attackBoxCube)) {
    // The count holds for each shape. A missing template is logged and doesn't keep the other
    // shape from being prepared.
    pool.KeepReady(cube, PRELOAD_COUNT);
  } else {
    engine::Log::Error("Failed to create attack box cube pool");
  }
  if (const auto* const sphere = FindTemplate(&Options::attackBoxSphere)) {
    pool.KeepReady(sphere, PRELOAD_COUNT);
  } else {
    engine::Log::Error("Failed to create attack box sphere pool");
  }
}

void AttackBoxPool::Uninit() {
  // Boxes still in use go back before the pool is forgotten.
  if (pool_) pool_->DespawnAll();
  pool_ = nullptr;
}

engine::SceneObject* AttackBoxPool::SpawnAttackBoxCube() {
  return pool_ ? pool_->Spawn(FindTemplate(&GameGlobalSettings::CharacterOptions::attackBoxCube)) : nullptr;
}

engine::SceneObject* AttackBoxPool::SpawnAttackBoxSphere() {
  return pool_ ? pool_->Spawn(FindTemplate(&GameGlobalSettings::CharacterOptions::attackBoxSphere)) : nullptr;
}

void AttackBoxPool::UnspawnAttackBox(engine::SceneObject& box) {
  if (pool_) pool_->Despawn(box);
}

}  // namespace battle
