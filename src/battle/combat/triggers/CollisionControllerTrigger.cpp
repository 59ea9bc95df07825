/*
 * Tests the collision mask of the object's `CollisionAttackController` against two masks: one ends
 * the projectile at once, the other only after too many bounces. `Init` restarts the count and
 * resets the controller for each run.
 */
#include "battle/combat/triggers/CollisionControllerTrigger.h"

#include "engine/base/Log.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

void CollisionControllerTrigger::Describe(engine::TypeBuilder<CollisionControllerTrigger>& type) {
  using Self = CollisionControllerTrigger;
  type.Base<BaseTrigger>();
  type.Fields<&Self::reBoundCollisionMask, &Self::destroyCollisionMask, &Self::maxRebooundCount>()
      .InertFields<&Self::firstCollisionMask>();
}

void CollisionControllerTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  reboundCount = 0;
  if (!controller_) controller_ = fsm.GetComponent<CollisionAttackController>();
  if (controller_) return controller_->Reset();
  engine::Log::Info("[{0}] is needed for [{1}] of [{2}]", "CollisionAttackController", GetType().GetName(),
                    fsm.GetSceneObject().GetName());
}

bool CollisionControllerTrigger::Evaluate(AIBehaviors&) {
  // Without a controller the trigger stays false; `Init` has logged the lack.
  if (!controller_) return false;
  // The count must exceed the limit: with a `maxRebooundCount` of 2, a `reboundCount` of 2 doesn't
  // pass but 3 does.
  return HasAny(controller_->collisionMask, destroyCollisionMask) ||
         (HasAny(controller_->collisionMask, reBoundCollisionMask) && reboundCount > maxRebooundCount);
}

}  // namespace battle
