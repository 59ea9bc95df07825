// The interface by which a loading battle collects what a projectile's states need: visual effects and
// further projectiles.
#pragma once

#include <set>

#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class ProjectilePreload {
 public:
  static void Describe(engine::TypeBuilder<ProjectilePreload>&) {}
  virtual ~ProjectilePreload() = default;
  // True for states of flight. Only these launch further projectiles, whose templates `CollectProjectiles`
  // adds.
  virtual bool IsFlight() const = 0;
  virtual void CollectProjectiles(std::vector<const engine::SceneObject*>& projectiles) const = 0;
  virtual void CollectFXs(std::set<std::string>& names) const = 0;
};

}  // namespace battle
