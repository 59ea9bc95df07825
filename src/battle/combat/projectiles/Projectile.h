// A projectile. Once a fighter has launched it, it flies, hits and ends by itself.
#pragma once

#include <set>

#include "lockstep/objects/GameplayObject.h"

namespace battle {

class Projectile final : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<Projectile>& type);

  // Fills the pool with copies of the template and of all that it launches, directly or through others.
  static void PreloadProjectilePrefab(const engine::SceneObject* projectile);
  void CollectPreloadFXInfos(std::set<std::string>& names) const;
  static void CollectPreloadFXInfos(const engine::SceneObject* projectile, std::set<std::string>& names);

  void OnDestroyed() override;
  void OnDespawned(engine::ObjectPool& pool) override;

 protected:
  bool IsProjectile() const override { return true; }
};

}  // namespace battle
