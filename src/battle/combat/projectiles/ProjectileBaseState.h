// The base of a projectile's states. Plays visual effects and sounds, some of which may outlast the state,
// and sets marks that other states test. Each has its time in seconds since the state began.
#pragma once

#include "battle/combat/projectiles/ProjectileController.h"
#include "battle/combat/projectiles/ProjectilePreload.h"
#include "battle/fighters/GlobalActions.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class ProjectileBaseState : public GameObjectBaseState, public ProjectilePreload {
 public:
  static void Describe(engine::TypeBuilder<ProjectileBaseState>& type);

  std::vector<ProjectileFX> projectileFXs;
  std::vector<ProjectileAudioInfo> audioInfos;
  bool enableGlobalAction = false;
  StartGlobalAction startGlobalAction;
  StopGlobalAction stopGlobalAction;
  std::vector<GlobalMarkAction> globalMarkActions;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void PostAction(AIBehaviors& fsm) override;

  bool IsFlight() const override { return false; }
  void CollectProjectiles(std::vector<const engine::SceneObject*>&) const override {}
  void CollectFXs(std::set<std::string>& names) const override;

 protected:
  // Whether `time` was reached in this tick.
  bool IsTimeJustMatched(LFloat time) const { return stateTime >= time && prevStateTime < time; }
  FightableCharacter* owner() const { return projController ? projController->owner() : nullptr; }
  VTTransform& Pose() const { return *projectile->transform3D(); }

  engine::Ref<ProjectileController> projController;
  engine::Ref<Projectile> projectile;
  LFloat prevStateTime;  // -1 before the first tick
};

// Gives the weapon that launched the projectile some shots back.
class ProjectileRecoverAmmoState : public ProjectileBaseState {
 public:
  static void Describe(engine::TypeBuilder<ProjectileRecoverAmmoState>& type);
  bool recoverAmmo = false;
  LFloat startTime;
  int32_t recoverCount = 0;

  bool PreAction(AIBehaviors& fsm) override;

 protected:
  static void RecoverAmmo(AIBehaviors& fsm, int32_t count);
};

}  // namespace battle
