#include "battle/combat/triggers/CollisionControllerTrigger.h"

#include "engine/base/Log.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

void CollisionControllerTrigger::Describe(engine::TypeBuilder<CollisionControllerTrigger>& type) {
  using Self = CollisionControllerTrigger;
  type.Name("CollisionControllerTrigger").Base<BaseTrigger>();
  type.Field("reBoundCollisionMask", &Self::reBoundCollisionMask);
  type.Field("destroyCollisionMask", &Self::destroyCollisionMask);
  type.Field("firstCollisionMask", &Self::firstCollisionMask);
  type.Field("maxRebooundCount", &Self::maxRebooundCount);
}

void CollisionControllerTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  reboundCount = 0;
  if (!controller) controller = fsm.GetComponent<CollisionAttackController>();
  if (controller) return controller->Reset();
  engine::Log::Info("[{0}] is needed for [{1}] of [{2}]", "CollisionAttackController", GetType().GetName(),
                    fsm.GetSceneObject().GetName());
}

bool CollisionControllerTrigger::Evaluate(AIBehaviors&) {
  if (!controller) return false;
  return HasAny(controller->collisionMask, destroyCollisionMask) ||
         (HasAny(controller->collisionMask, reBoundCollisionMask) && reboundCount > maxRebooundCount);
}

}  // namespace battle
