// Triggers in a projectile's state machine that test its owner or its target.
#pragma once

#include "battle/combat/projectiles/ProjectileController.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class ProjectileBaseTrigger : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<ProjectileBaseTrigger>& type) { type.Base<BaseTrigger>(); }
  void Init(AIBehaviors& fsm) override;

 protected:
  ProjectileBaseTrigger() = default;
  engine::Ref<ProjectileController> controller;
};

// Passes when the projectile's owner is dead.
class ProjectileOwnerDeadTrigger final : public ProjectileBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<ProjectileOwnerDeadTrigger>& type) {
    type.Base<ProjectileBaseTrigger>();
  }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes when the projectile's target is dead.
class ProjectileTargetDeadTrigger final : public ProjectileBaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<ProjectileTargetDeadTrigger>& type) {
    type.Base<ProjectileBaseTrigger>();
  }
  bool Evaluate(AIBehaviors& fsm) override;
};

// Passes if the projectile's owner is this device's player, or a friend or opponent of it. Only for display,
// as the result differs between clients.
class ProjectileOwnedByTrigger final : public ProjectileBaseTrigger {
 public:
  enum class OwnedByTarget : int32_t {
    None = 0,
    LocalPlayer = 1,
    LocalPlayerFriend = 2,
    LocalPlayerOpponent = 4
  };
  static void Describe(engine::TypeBuilder<ProjectileOwnedByTrigger>& type);
  OwnedByTarget ownedByTargets = OwnedByTarget::None;
  bool Evaluate(AIBehaviors& fsm) override;
};
constexpr bool IsFlags(ProjectileOwnedByTrigger::OwnedByTarget) {
  return true;
}

}  // namespace battle
