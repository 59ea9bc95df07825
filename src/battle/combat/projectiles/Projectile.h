// Something that flies, hits and ends by itself once a fighter has launched it.
#pragma once

#include <set>

#include "lockstep/objects/GameplayObject.h"

namespace battle {

class Projectile final : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<Projectile>& type);

  // What its flights will launch and show, asked while a battle loads.
  void PreloadStateProjectilePrefab();
  // Templates that a projectile launches in its turn.
  static void CollectLaunched(const engine::SceneObject* projectile,
                              std::vector<const engine::SceneObject*>& found);
  void CollectPreloadFXInfos(std::set<std::string>& names) const;
  static void CollectPreloadFXInfos(const engine::SceneObject* projectile, std::set<std::string>& names);

  void OnDestroyed() override;
  void OnDespawned(engine::ObjectPool& pool) override;

 protected:
  bool IsProjectile() const override { return true; }
};

}  // namespace battle
