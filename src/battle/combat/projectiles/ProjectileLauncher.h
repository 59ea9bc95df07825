// Launches projectiles: takes one from the pool, places it at the launcher's pose, sets it up, and only then
// starts its state machine.
#pragma once

#include "battle/combat/projectiles/ProjectileController.h"
#include "battle/data/ProjectileInfo.h"

namespace battle {

class ProjectileLauncher {
 public:
  // Null without a template, and for avatars on pages.
  static engine::SceneObject* Generate(const engine::SceneObject* original, const VTTransform& launchPoint,
                                       const ProjectileController::Launch& launch);

  // Also applies the offset, rotation and ground placement of `info`.
  static engine::SceneObject* Generate(const ProjectileInfo& info, const VTTransform& launchPoint,
                                       const ProjectileController::Launch& launch);

  // Launches a fan of projectiles, and stops at the first that can't be made. Returns 2 for each projectile
  // and 1 for a failure, as desync dumps count them.
  static int32_t GenerateBatch(const BatchProjectileInfo& info, const VTTransform& launchPoint,
                               const ProjectileController::Launch& launch);
};

}  // namespace battle
