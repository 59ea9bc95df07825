/*
 * Handles what a projectile leaves behind and how it finishes. The food state drops each entry
 * once when its time has come, and the dead state does all its work on entry by returning
 * ammunition and marking the projectile for removal.
 */
#include "battle/combat/projectiles/ProjectileEndStates.h"

#include "battle/fighters/ports/Battlefield.h"
#include "math/LMathExtension.h"

namespace battle {

void ProjectileFoodState::ProjectileFood::Describe(engine::TypeBuilder<ProjectileFood>& type) {
  using Self = ProjectileFood;
  type.Fields<&Self::foodID, &Self::startTime, &Self::offest>();
}

void ProjectileFoodState::Describe(engine::TypeBuilder<ProjectileFoodState>& type) {
  type.Base<ProjectileBaseState>();
  type.Fields<&ProjectileFoodState::projectileFoods>();
}

void ProjectileFoodState::Init(AIBehaviors& fsm, const InitParam* param) {
  ProjectileBaseState::Init(fsm, param);
  // The flags live in the state itself, so they are cleared on each entry; otherwise a second
  // flight would drop nothing.
  for (ProjectileFood& food : projectileFoods) food.dropped = false;
}

void ProjectileFoodState::DoAction(AIBehaviors& fsm) {
  ProjectileBaseState::DoAction(fsm);
  for (ProjectileFood& food : projectileFoods) {
    if (food.dropped || food.startTime > stateTime.ToFloat()) continue;
    food.dropped = true;
    // The offset is added along world axes, so the projectile's facing doesn't turn it.
    Battlefield::current->SpawnFood(
        {food.foodID, 0}, Pose().position() + Lockstep::Math::LMathExtension::ToLVector3(food.offest));
  }
}

void ProjectileDeadState::Init(AIBehaviors& fsm, const InitParam*) {
  // The base `Init` isn't called, so nothing here may rely on `projController` or the inherited
  // `projectile`. The ammunition is returned at once, without waiting for `startTime`.
  if (recoverAmmo) RecoverAmmo(fsm, recoverCount);
  if (auto* const projectile = fsm.GetComponent<Projectile>()) projectile->IsDestroy = true;
}

}  // namespace battle
