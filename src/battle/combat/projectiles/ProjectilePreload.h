// What a projectile's states tell of themselves while a battle loads.
#pragma once

#include <set>

#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class ProjectilePreload {
 public:
  static void Describe(engine::TypeBuilder<ProjectilePreload>&) {}
  virtual ~ProjectilePreload() = default;
  // Templates that it launches itself; none of a state that does not fly.
  virtual bool IsFlight() const = 0;
  virtual void CollectProjectiles(std::vector<const engine::SceneObject*>& projectiles) const = 0;
  virtual void CollectFXs(std::set<std::string>& names) const = 0;
};

}  // namespace battle
