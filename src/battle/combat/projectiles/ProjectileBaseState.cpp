/*
 * Runs the timed side effects that projectile states share, and the state that gives ammunition
 * back. `Init` finds the projectile's components, then each tick's work looks at the span between
 * `prevStateTime` and `stateTime`. `PreAction` and `DoAction` read that span and `PostAction`
 * closes it, so an override must keep calling its base method. The recovery state reaches the
 * owner through the controller, not through the fields that `Init` fills.
 */
#include "battle/combat/projectiles/ProjectileBaseState.h"

#include "battle/fighters/Player.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void ProjectileBaseState::Describe(engine::TypeBuilder<ProjectileBaseState>& type) {
  using Self = ProjectileBaseState;
  type.Base<GameObjectBaseState>().Base<ProjectilePreload>();
  type.Fields<&Self::projectileFXs, &Self::audioInfos, &Self::enableGlobalAction, &Self::startGlobalAction,
              &Self::stopGlobalAction, &Self::globalMarkActions>();
}

void ProjectileBaseState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  if (!projController) projController = fsm.GetComponent<ProjectileController>();
  if (!projectile) projectile = fsm.GetComponent<Projectile>();
  // If both components are missing, only the controller is named in the log.
  if (!projController || !projectile) {
    engine::Log::Error("{0} is needed for {1}", projController ? "Projectile" : "ProjectileController",
                       GetType().GetName());
  }
  // Starts below zero so that a time of 0 can match: `IsTimeJustMatched(0)` needs a previous time
  // less than 0.
  prevStateTime = -LFloat::one;
}

bool ProjectileBaseState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = GameObjectBaseState::PreAction(fsm);
  // `DoAction` dereferences `projectile` without a test of its own, so it must not run after a
  // false result.
  return goesOn && projController && projectile;
}

void ProjectileBaseState::DoAction(AIBehaviors& fsm) {
  GameObjectBaseState::DoAction(fsm);
  const float now = stateTime.ToFloat();
  const float before = prevStateTime.ToFloat();
  StateComponent::PlayFX(fsm.GetSceneObject(), now, projectileFXs);
  StateComponent::PlayAudio(GetSceneObject(), now, audioInfos);
  if (enableGlobalAction) {
    startGlobalAction.Execute(*projectile, before, now);
    stopGlobalAction.Execute(*projectile, before, now);
  }
  // Global marks, which other states can test, are set or cleared at whole seconds.
  for (const GlobalMarkAction& action : globalMarkActions) {
    action.Execute(*projectile, prevStateTime.ToInt(), stateTime.ToInt());
  }
}

void ProjectileBaseState::PostAction(AIBehaviors& fsm) {
  GameObjectBaseState::PostAction(fsm);
  // Has to come after the work of the tick. If the two times were equal earlier,
  // `IsTimeJustMatched` would be false for every time.
  prevStateTime = stateTime;
}

void ProjectileBaseState::BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) {
  GameObjectBaseState::BeforeSwitchState(fsm, newState);
  // Switching to the same state again doesn't count as leaving it, so the action isn't told.
  if (enableGlobalAction && &newState != this && projectile && !startGlobalAction.actionName.empty()) {
    startGlobalAction.OnSwitchToNewState(*projectile);
  }
}

void ProjectileBaseState::StateEnded(AIBehaviors& fsm) {
  StateComponent::StopFX(projectileFXs);
  StateComponent::StopAudio(audioInfos);
  GameObjectBaseState::StateEnded(fsm);
}

void ProjectileBaseState::CollectFXs(std::set<std::string>& names) const {
  for (const ProjectileFX& fx : projectileFXs) {
    if (fx.IsValid()) names.insert(fx.stateFXName);
  }
}

// ---- Ammunition

void ProjectileRecoverAmmoState::Describe(engine::TypeBuilder<ProjectileRecoverAmmoState>& type) {
  using Self = ProjectileRecoverAmmoState;
  type.Base<ProjectileBaseState>().Fields<&Self::recoverAmmo, &Self::startTime, &Self::recoverCount>();
}

bool ProjectileRecoverAmmoState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = ProjectileBaseState::PreAction(fsm);
  // Happens once per pass through `startTime`: with 0.5 and ticks at 0.48 and 0.52, the second
  // tick matches, and the next one doesn't, as its previous time is 0.52. The result of the base
  // method doesn't hold it back.
  if (recoverAmmo && IsTimeJustMatched(startTime)) RecoverAmmo(fsm, recoverCount);
  return goesOn;
}

void ProjectileRecoverAmmoState::RecoverAmmo(AIBehaviors& fsm, int32_t count) {
  // Looks the controller up afresh because `ProjectileDeadState` calls this from an `Init` that
  // skips the base, where `projController` may be unset. Nothing is recovered if the owner isn't a
  // player or has no customization.
  const auto* const controller = fsm.GetComponent<ProjectileController>();
  const auto* const player = controller ? engine::As<Player>(controller->owner()) : nullptr;
  if (player && player->customization())
    player->customization()->WeaponRecoverInState(controller->weaponID, count);
}

}  // namespace battle
