/*
 * Carries out what status effects do in a fight beyond changing attributes: launching projectiles,
 * showing visual effects, requesting mounts, sending commands, strengthening attacks and setting
 * marks. Where the effect's data has a say, Init reads it into a private member, and Execute later
 * combines that with the configured fields. Those fields themselves stay unchanged, so they remain
 * the fallback. The mount works differently: its Init does all the work, and a callback ends it.
 */
#include "battle/effects/CombatActions.h"

#include "battle/combat/projectiles/ProjectileLauncher.h"
#include "battle/data/StatusEffectData.h"
#include "battle/fighters/Player.h"
#include "core/MessengerEvents.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

// ---- Projectiles

void GenerateProjectailAction::Init(FightableCharacter&) {
  if (!effectData()) return;
  // Only the first entry for the effect's level counts. Without one, the templates chosen earlier
  // stay in use.
  const auto found =
      std::ranges::find(projectileOverrideInfos, effectData()->level, &ProjectileOverrideInfo::level);
  if (found == projectileOverrideInfos.end()) return;
  // Grows but never shrinks, and copying needs the room. If a level with three templates is
  // followed by one with two, the third template of the earlier level stays.
  if (overridden_.size() < found->projectiles.size()) overridden_.resize(found->projectiles.size());
  std::ranges::copy(found->projectiles, overridden_.begin());
}

void GenerateProjectailAction::Execute(FightableCharacter* self, FightableCharacter* target,
                                       const ActionArgs&) {
  // The target is fetched from this reference for each projectile, not from the raw pointer that
  // was passed in.
  const engine::Ref<FightableCharacter> opponent(target);
  // Without a fighter to launch from, the loop doesn't run. A missing target doesn't stop it.
  for (size_t i = 0; self && i < projectiles.size(); ++i) {
    // Work on a copy, so that the override doesn't reach the configured `projectiles`. Entries
    // beyond the end of `overridden_` keep their own template.
    ProjectileInfo info = projectiles[i];
    if (i < overridden_.size()) info.projectile = overridden_[i];
    Launch(info, *self, opponent.Get(), GetSceneObject().GetName());
  }
}

void GenerateProjectailAction::Launch(const ProjectileInfo& info, FightableCharacter& self,
                                      FightableCharacter* target, const std::string& name) {
  ProjectileController::Launch launch;
  launch.owner = &self;
  launch.target = target;
  launch.targetInitPos = UtilEx::INVALID_POS;
  launch.characterStateName = name;
  ProjectileLauncher::Generate(info, self.LaunchPoint(), launch);
}

void GenerateProjectailAction::ProjectileOverrideInfo::Describe(
    engine::TypeBuilder<ProjectileOverrideInfo>& type) {
  using Self = ProjectileOverrideInfo;
  type.Name("ProjectileOverrideInfo").Fields<&Self::level, &Self::projectiles>();
}

void GenerateProjectailAction::Describe(engine::TypeBuilder<GenerateProjectailAction>& type) {
  using Self = GenerateProjectailAction;
  // `overridden_` is left out because Init fills it while the game runs.
  type.Base<LogicActionBase>().Fields<&Self::projectiles, &Self::projectileOverrideInfos>();
}

// ---- Looks

void AddFXAction::Execute(FightableCharacter& character, const ActionArgs&) {
  if (fx.IsValid()) {
    StateComponent::PlayFXOnce(character.GetSceneObject(), std::span<const BaseFX>(&fx, 1));
  }
}

void AddFXAction::Describe(engine::TypeBuilder<AddFXAction>& type) {
  type.Base<LogicActionBase>().Fields<&AddFXAction::fx>();
}

// ---- A mount

void CallMountAction::Init(FightableCharacter& character) {
  // For anyone but a player, or without effect data, `player_` isn't set here. That also keeps
  // OnMountGone silent, as it checks the same reference.
  const auto* const caller = engine::As<Player>(&character);
  if (!caller || !effectData()) return;
  player_ = &character;
  // The request consists of two script tables, one about the creature and one about the camera. If
  // either can't be created, nothing is broadcast, but the start effect below still plays.
  const engine::ScriptTable creature = UtilEx::NewLuaTable(0, 2);
  const engine::ScriptTable camera = UtilEx::NewLuaTable(0, 2);
  if (creature && camera) {
    creature->Set("creatureID", engine::Value::Of(effectData()->creatrueID));
    creature->Set("continueTime", engine::Value::Of(effectData()->continueTime));
    camera->Set("cameraDis", engine::Value::Of(moveCameraInfo.cameraDis));
    camera->Set("cameraMoveSpeed", engine::Value::Of(moveCameraInfo.cameraMoveSpeed));
    // The delegate is the way back: whoever handles the request can call it to run OnMountGone.
    // This action must therefore still exist at that time.
    core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_CALLMOUNT_BY_EFFECT, caller->playerID(), creature,
                               camera, engine::Delegate<void()>(this, &CallMountAction::OnMountGone));
  }
  if (startFX.IsValid() && player_) {
    StateComponent::PlayFXOnce(player_->GetSceneObject(), std::span<const BaseFX>(&startFX, 1));
  }
}

void CallMountAction::OnMountGone() {
  // This runs at a later time than Init, so the player is checked again before its scene object is
  // used.
  if (endFX.IsValid() && player_) {
    StateComponent::PlayFXOnce(player_->GetSceneObject(), std::span<const BaseFX>(&endFX, 1));
  }
}

void CallMountAction::MoveCameraInfo::Describe(engine::TypeBuilder<MoveCameraInfo>& type) {
  type.Name("MoveCameraInfo").Fields<&MoveCameraInfo::cameraDis, &MoveCameraInfo::cameraMoveSpeed>();
}

void CallMountAction::Describe(engine::TypeBuilder<CallMountAction>& type) {
  using Self = CallMountAction;
  type.Base<LogicActionBase>().Fields<&Self::startFX, &Self::endFX, &Self::moveCameraInfo>();
}

// ---- Commands, attacks, marks

void CharacterCommandAction::Execute(FightableCharacter& character, const ActionArgs&) {
  if (command.IsValid()) character.SendCharacterCommand(command);
}

void CharacterCommandAction::Describe(engine::TypeBuilder<CharacterCommandAction>& type) {
  type.Base<LogicActionBase>();
  type.Fields<&CharacterCommandAction::command>();
}

void EnhanceAttackingAction::Init(FightableCharacter&) {
  // Copies the enhancement at the start of the effect. Execute uses the configured one only if no
  // data was found.
  if (effectData()) fromData_ = effectData()->enhancement;
}

void EnhanceAttackingAction::Execute(FightableCharacter& character, const ActionArgs&) {
  character.AddAttackingEnhancement(fromData_.value_or(enhancement));
}

void EnhanceAttackingAction::Describe(engine::TypeBuilder<EnhanceAttackingAction>& type) {
  type.Base<LogicActionBase>();
  type.Fields<&EnhanceAttackingAction::enhancement>();
}

void GlobalMarkLogicAction::Execute(FightableCharacter& character, const ActionArgs&) {
  // Actions run in list order, so if two of them touch the same mark, the later one acts last.
  for (const GlobalMarkActionEx& action : globalMarkActions) action.Execute(character);
}

void GlobalMarkLogicAction::Describe(engine::TypeBuilder<GlobalMarkLogicAction>& type) {
  type.Base<LogicActionBase>();
  type.Fields<&GlobalMarkLogicAction::globalMarkActions>();
}

}  // namespace battle
