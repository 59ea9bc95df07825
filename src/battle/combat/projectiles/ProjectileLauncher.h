// The one way to launch a projectile: out of the pool, at the launcher's pose, told who launched it, and only
// then set going.
#pragma once

#include "battle/combat/projectiles/ProjectileController.h"
#include "battle/data/ProjectileInfo.h"

namespace battle {

class ProjectileLauncher {
 public:
  // Null when there is nothing to launch.
  static engine::SceneObject* Generate(const engine::SceneObject* original, const VTTransform& launchPoint,
                                       const ProjectileController::Launch& launch);

  // The same at the offset, rotation and ground that the launch record asks for.
  static engine::SceneObject* Generate(const ProjectileInfo& info, const VTTransform& launchPoint,
                                       const ProjectileController::Launch& launch);

  // A fan, which ends at the first one that can't be made. The result counts 2 for each made and 1 for a
  // failure, as dumps do.
  static int32_t GenerateBatch(const BatchProjectileInfo& info, const VTTransform& launchPoint,
                               const ProjectileController::Launch& launch);
};

}  // namespace battle
