// Passes when a projectile has touched something that ends it, or has bounced too often.
#pragma once

#include "battle/combat/CollisionAttackController.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class CollisionControllerTrigger final : public BaseTrigger {
 public:
  using CollisionMask = CollisionAttackController::CollisionMask;
  static void Describe(engine::TypeBuilder<CollisionControllerTrigger>& type);

  CollisionMask reBoundCollisionMask = CollisionMask::None;
  CollisionMask destroyCollisionMask = CollisionMask::None;
  CollisionMask firstCollisionMask = CollisionMask::None;
  int32_t maxRebooundCount = 0;
  int32_t reboundCount = 0;  // how often the projectile has bounced since its state began

  void Init(AIBehaviors& fsm) override;
  bool Evaluate(AIBehaviors& fsm) override;

 private:
  engine::Ref<CollisionAttackController> controller_;
};

}  // namespace battle
