// The states in which a projectile leaves food behind, and in which it ends.
#pragma once

#include "battle/combat/projectiles/ProjectileBaseState.h"

namespace battle {

// The state in which a projectile drops food.
class ProjectileFoodState final : public ProjectileBaseState {
 public:
  struct ProjectileFood {
    static void Describe(engine::TypeBuilder<ProjectileFood>& type);
    int32_t foodID = 0;
    float startTime = 0;  // seconds
    engine::Vector3 offest;
    bool dropped = false;  // the food was dropped in this flight
  };
  static void Describe(engine::TypeBuilder<ProjectileFoodState>& type);
  std::vector<ProjectileFood> projectileFoods;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void DoAction(AIBehaviors& fsm) override;
};

// Marks the projectile as finished; the room removes it at the end of this tick's step.
class ProjectileDeadState final : public ProjectileRecoverAmmoState {
 public:
  static void Describe(engine::TypeBuilder<ProjectileDeadState>& type) {
    type.Base<ProjectileRecoverAmmoState>();
  }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

}  // namespace battle
