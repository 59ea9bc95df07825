// The fields of the global settings, which the start-up scene stores.
#include "battle/data/GameGlobalSettings.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

// `Fields` takes pointers to members as template arguments, so a renamed or deleted field stops
// the build here, while a new one that isn't listed goes unnoticed. This holds for each `Describe`
// below. The struct is the row type of the main and common AI lists and, under the alias
// `WeaponInfo`, of the role lists.
void GameGlobalSettings::WeaponAIOptions::AIInfo::Describe(engine::TypeBuilder<AIInfo>& type) {
  using Self = AIInfo;
  type.Fields<&Self::weaponType, &Self::aiName, &Self::priority>();
}

void GameGlobalSettings::WeaponAIOptions::AIRoleSkillInfo::Describe(
    engine::TypeBuilder<AIRoleSkillInfo>& type) {
  // The elements of `weaponInfo` are `AIInfo`, so they need no description of their own;
  // `AIInfo::Describe` covers them.
  type.Fields<&AIRoleSkillInfo::roleID, &AIRoleSkillInfo::weaponInfo>();
}

void GameGlobalSettings::WeaponAIOptions::AISet::Describe(engine::TypeBuilder<AISet>& type) {
  using Self = AISet;
  // `mainAIs` and `commonAIs` share one row type, so only the list tells their rows apart;
  // `roleSkillAIs` nests a further list inside each row.
  type.Fields<&Self::mainAIs, &Self::commonAIs, &Self::roleSkillAIs>();
}

void GameGlobalSettings::WeaponAIOptions::Describe(engine::TypeBuilder<WeaponAIOptions>& type) {
  // Both sets have the type `AISet`, so a field added there reaches the lobby and the battle at
  // once.
  type.Fields<&WeaponAIOptions::lobbyAI, &WeaponAIOptions::battleAI>();
}

void GameGlobalSettings::RageValueOptions::FoodRageValue::Describe(engine::TypeBuilder<FoodRageValue>& type) {
  type.Fields<&FoodRageValue::foodID, &FoodRageValue::rageValue>();
}

void GameGlobalSettings::RageValueOptions::Describe(engine::TypeBuilder<RageValueOptions>& type) {
  using Self = RageValueOptions;
  type.Fields<&Self::attackRageValue, &Self::injuredRageValue, &Self::foodRageValues>();
}

void GameGlobalSettings::PlayerControllerSetting::Describe(
    engine::TypeBuilder<PlayerControllerSetting>& type) {
  using Self = PlayerControllerSetting;
  // The switches are split between two lists, so they are registered in another order than the
  // header declares them: `enableChooseSkillDir`, declared last, comes second. Put a field in one
  // of the lists, not in both.
  type.Fields<&Self::enableShowAttackRang, &Self::enableChooseSkillDir>()
      .InertFields<&Self::enableOtherAttackRange, &Self::enableAttackButton>();
}

void GameGlobalSettings::RendererOperatorPriority::Describe(
    engine::TypeBuilder<RendererOperatorPriority>& type) {
  // Only `dissolveOperator`, the middle priority by default, goes through `InertFields`. The three
  // still form one scale, so weigh a change of one against the others.
  type.Fields<&RendererOperatorPriority::occlusionOperator, &RendererOperatorPriority::cloakOperator>()
      .InertFields<&RendererOperatorPriority::dissolveOperator>();
}

void GameGlobalSettings::PostEffectOptions::Describe(engine::TypeBuilder<PostEffectOptions>& type) {
  using Self = PostEffectOptions;
  // Keeps the order of the header, which makes the two easy to compare when a field is added.
  // `distortionNoiseTex` is the only entry that refers to an asset instead of holding a value.
  type.Fields<&Self::enableVignetteGlobal, &Self::enableMotionBlurGlobal, &Self::enableEffectDistortionGlobal,
              &Self::enableBloomGlobal, &Self::enableGlowGlobal, &Self::iterations, &Self::downSample,
              &Self::bloomOffset, &Self::bloomTransparency, &Self::contAvgColor, &Self::contrast,
              &Self::saturation, &Self::blurIterations, &Self::glowSamples, &Self::blurSpreadInner,
              &Self::glowAdd, &Self::motionBlurPower, &Self::motionBlurRange, &Self::motionBlurTime,
              &Self::motionBlurLum, &Self::effectDistortionSamples, &Self::distortionSpeed,
              &Self::distortionForce, &Self::distortionNoiseTex>();
}

void GameGlobalSettings::ShaderControllerOptions::Describe(
    engine::TypeBuilder<ShaderControllerOptions>& type) {
  // `FogColor` is registered with the other colors, while the mode and the two distances of the
  // fog go through `InertFields`, so the fog settings aren't handled as one unit.
  type.Fields<&ShaderControllerOptions::sceneColor, &ShaderControllerOptions::waterColor,
              &ShaderControllerOptions::plantColor, &ShaderControllerOptions::groundColor,
              &ShaderControllerOptions::colorSmoothTime, &ShaderControllerOptions::skyBoxSmoothTime,
              &ShaderControllerOptions::skyBoxSrcRate, &ShaderControllerOptions::skyBoxDestRate,
              &ShaderControllerOptions::FogColor>()
      .InertFields<&ShaderControllerOptions::fogMode, &ShaderControllerOptions::fogNear,
                   &ShaderControllerOptions::fogFar>();
}

void GameGlobalSettings::SceneManagementOptions::Describe(engine::TypeBuilder<SceneManagementOptions>& type) {
  using Self = SceneManagementOptions;
  // `winCameraMaxTime`, though declared last, is registered first; the clip switch and its
  // distance stay together in the other list.
  type.Fields<&Self::winCameraMaxTime>()
      .InertFields<&Self::enableCharacterClip, &Self::characterClipDistance>();
}

void GameGlobalSettings::WeaponHitOptions::HitOption::Describe(engine::TypeBuilder<HitOption>& type) {
  // `hitOnInfo` and `hitOnInfoOnParried` aren't listed: `OnCreated` derives them from the
  // providers, so they hold nothing that the scene would have to store.
  type.Fields<&HitOption::hitOnEffectProvider>().InertFields<&HitOption::hitOnEffectOnParriedProvider>();
}

void GameGlobalSettings::WeaponHitOptions::WeaponOption::Describe(engine::TypeBuilder<WeaponOption>& type) {
  type.Fields<&WeaponOption::weaponType, &WeaponOption::option>();
}

void GameGlobalSettings::WeaponHitOptions::Describe(engine::TypeBuilder<WeaponHitOptions>& type) {
  type.Fields<&WeaponHitOptions::hitOptions>();
}

void GameGlobalSettings::CameraOptions::CameraStateOptions::Describe(
    engine::TypeBuilder<CameraStateOptions>& type) {
  type.Fields<&CameraStateOptions::detectInterval, &CameraStateOptions::distanceBattleIn,
              &CameraStateOptions::distanceBattleOut>();
}

void GameGlobalSettings::CameraOptions::Describe(engine::TypeBuilder<CameraOptions>& type) {
  using Self = CameraOptions;
  type.Fields<&Self::cameraStateOptions, &Self::globalShakeMode, &Self::globalShakeIntensity>();
}

void GameGlobalSettings::BattleFormulaOptions::DamageFormula::Describe(
    engine::TypeBuilder<DamageFormula>& type) {
  // These go through `Fields` although `BattleFormulaOptions` lists `damageFormula` as inert: a
  // struct describes its own members without regard to where it is used.
  type.Fields<&DamageFormula::damResFactor, &DamageFormula::damResFactorByAttackerLevel,
              &DamageFormula::critDamFactor, &DamageFormula::backAttDamFactor,
              &DamageFormula::floatAttDamFactor, &DamageFormula::maxDefenceRate,
              &DamageFormula::maxParryRate>();
}

void GameGlobalSettings::BattleFormulaOptions::Describe(engine::TypeBuilder<BattleFormulaOptions>& type) {
  using Self = BattleFormulaOptions;
  // Only `revertResilienceInterval`, the last member, is in the first list. `damageFormula` is
  // listed as a whole, not factor by factor.
  type.Fields<&Self::revertResilienceInterval>()
      .InertFields<&Self::damageFormula, &Self::pauseFramesOnAttack, &Self::assistChainDetectRadius,
                   &Self::pauseFramesOnDamageArr, &Self::enableAssistArmorDamage>();
}

void GameGlobalSettings::AttackLockingOptions::LockWeight::Describe(engine::TypeBuilder<LockWeight>& type) {
  // One description serves both weight sets, `lockWeightAnglePref` and `lockWeightDistancePref`.
  type.Fields<&LockWeight::angle, &LockWeight::distance>();
}

void GameGlobalSettings::AttackLockingOptions::Describe(engine::TypeBuilder<AttackLockingOptions>& type) {
  using Self = AttackLockingOptions;
  // The preference and the weights that go with it are in different lists: `defaultLockingPref` in
  // `Fields`, both `LockWeight` members in `InertFields`.
  type.Fields<&Self::defaultLockingPref>()
      .InertFields<&Self::keepLockingAngle, &Self::defaultLockInfo, &Self::lockWeightAnglePref,
                   &Self::lockWeightDistancePref>();
}

void GameGlobalSettings::CharacterOptions::OnDamagedSetting::Describe(
    engine::TypeBuilder<OnDamagedSetting>& type) {
  type.Fields<&OnDamagedSetting::enableOnDamagedColor, &OnDamagedSetting::damageGlowColor,
              &OnDamagedSetting::damageColorDuration>();
}

void GameGlobalSettings::CharacterOptions::FactionEffect::Describe(engine::TypeBuilder<FactionEffect>& type) {
  using Self = FactionEffect;
  // The three names are registered whether or not `enableFactionEffect` is on, so turning it off
  // doesn't lose them.
  type.Fields<&Self::enableFactionEffect, &Self::selfFactionEffect, &Self::friendFactionEffect,
              &Self::oppoFactionEffect>();
}

void GameGlobalSettings::CharacterOptions::WeightFactor::Describe(engine::TypeBuilder<WeightFactor>& type) {
  using Self = WeightFactor;
  // `Imm` has no field, so designers can't set a factor for it: `Of` returns 0 in code. The flinch
  // and the float factors both use this description.
  type.Fields<&Self::min, &Self::med, &Self::max>();
}

void GameGlobalSettings::CharacterOptions::InteractStateInfo::Describe(
    engine::TypeBuilder<InteractStateInfo>& type) {
  type.Fields<&InteractStateInfo::objectTypeName, &InteractStateInfo::playerStateName>();
}

void GameGlobalSettings::CharacterOptions::DeathDissolveArgs::Describe(
    engine::TypeBuilder<DeathDissolveArgs>& type) {
  type.Fields<&DeathDissolveArgs::dissolveShader, &DeathDissolveArgs::dissolveMap, &DeathDissolveArgs::colorA,
              &DeathDissolveArgs::colorB, &DeathDissolveArgs::colorC, &DeathDissolveArgs::factorA,
              &DeathDissolveArgs::factorB, &DeathDissolveArgs::factorC>();
}

void GameGlobalSettings::CharacterOptions::HeadFXArgs::Describe(engine::TypeBuilder<HeadFXArgs>& type) {
  type.Fields<&HeadFXArgs::heightOffset, &HeadFXArgs::fxSpace>();
}

void GameGlobalSettings::CharacterOptions::Describe(engine::TypeBuilder<CharacterOptions>& type) {
  using Self = CharacterOptions;
  // Follows the order of the header, apart from the six members that go through `InertFields`.
  // Nested structs appear as single entries; `weightFlinchFactor` and `weightFloatFactor` share a
  // type but are stored separately.
  type.Fields<&Self::onDamagedSetting, &Self::factionEffects, &Self::charcterSafePosY, &Self::hudPivotOffset,
              &Self::floatingPivotOffset, &Self::expTipsPivotOffset, &Self::creatureLevelUpTipPivotOffest,
              &Self::creatureHangUpTipPivotOffest, &Self::creatureTutorialFollowPivotOffest,
              &Self::stateDialogueTextTriggerProbability, &Self::weightFlinchFactor, &Self::weightFloatFactor,
              &Self::allowedStatesOnLock, &Self::accumulatedTagFXNames, &Self::interactStateInfos,
              &Self::headFXArgs, &Self::attackBoxCube, &Self::attackBoxSphere>()
      .InertFields<&Self::maxFuryValue, &Self::moveStates, &Self::deathDissolveArgs, &Self::wallLayer,
                   &Self::invincibleResistHUDText, &Self::invincibleResistHUDSize>();
}

void GameGlobalSettings::PlayerOptions::ParabolaAttackSetting::Describe(
    engine::TypeBuilder<ParabolaAttackSetting>& type) {
  type.Fields<&ParabolaAttackSetting::parabolaAttackLineColor,
              &ParabolaAttackSetting::parabolaAttackScopeColor>();
}

void GameGlobalSettings::PlayerOptions::ProtectInfo::Describe(engine::TypeBuilder<ProtectInfo>& type) {
  type.Fields<&ProtectInfo::damagedCount, &ProtectInfo::damagedTime>();
}

void GameGlobalSettings::PlayerOptions::Describe(engine::TypeBuilder<PlayerOptions>& type) {
  using Self = PlayerOptions;
  // The protection settings (`protectInfo`, `protectModeTypes` and `protectionState`) are all in
  // the second list, while both hit gate settings are in the first.
  type.Fields<&Self::audioOnGetFood, &Self::parabolaAttackSetting, &Self::attackTriggerFrameOffset,
              &Self::hitGateEffectName, &Self::hitGateEffectPlayInterval, &Self::moveDian>()
      .InertFields<&Self::respondTimeOfAssRotByOpponent, &Self::playerAttackTargetFX, &Self::protectInfo,
                   &Self::protectModeTypes, &Self::protectionState>();
}

void GameGlobalSettings::PlayerAIOptions::Describe(engine::TypeBuilder<PlayerAIOptions>& type) {
  using Self = PlayerAIOptions;
  // All six dodge settings go through `InertFields`, which leaves the strategy level as the only
  // entry of the first list.
  type.Fields<&Self::selfPlayerStrategyLevel>()
      .InertFields<&Self::dodgeTargetAvailableFrame, &Self::dodgeResponseFrameMin,
                   &Self::dodgeResponseFrameMax, &Self::dodgeAngleRange, &Self::dodgeMaxChargeTimes,
                   &Self::dodgeChargeCooldown>();
}

void GameGlobalSettings::MonsterOptions::Describe(engine::TypeBuilder<MonsterOptions>& type) {
  type.Fields<&MonsterOptions::monsterFuryMaterial>().InertFields<&MonsterOptions::armorBrokenFX>();
}

void GameGlobalSettings::RewardOptions::DropArgs::Describe(engine::TypeBuilder<DropArgs>& type) {
  using Self = DropArgs;
  // The lower and upper speeds are separate fields, not a pair type, so nothing here checks that a
  // minimum stays below its maximum.
  type.Fields<&Self::bornHeight, &Self::gravity, &Self::hSpeedMin, &Self::hSpeedMax, &Self::vSpeedMin,
              &Self::vSpeedMax, &Self::hAttenuation, &Self::vAttenuation, &Self::stopSpeedV>();
}

void GameGlobalSettings::RewardOptions::RewardPreloadInfo::Describe(
    engine::TypeBuilder<RewardPreloadInfo>& type) {
  // `prefabName` is a plain string, so unlike a `Template` field it doesn't refer to an object,
  // and a wrong name isn't noticed here.
  type.Fields<&RewardPreloadInfo::preloadCount, &RewardPreloadInfo::prefabName>();
}

void GameGlobalSettings::RewardOptions::Describe(engine::TypeBuilder<RewardOptions>& type) {
  using Self = RewardOptions;
  // `dropArgs` is one nested struct for all drops, while `preloadInfos` is a list whose length the
  // scene decides.
  type.Fields<&Self::flySpeed, &Self::flyAceleration, &Self::dropArgs, &Self::preloadInfos>();
}

void GameGlobalSettings::ResourceOptions::Describe(engine::TypeBuilder<ResourceOptions>& type) {
  using Self = ResourceOptions;
  type.Fields<&Self::resourceCacheLifetimeInSec, &Self::maxAmountToPreloadPerMonsterType,
              &Self::maxAmountToPreloadPerFoodType, &Self::maxAmountToPreloadPerProjectileType>();
}

void GameGlobalSettings::EquipFlowLighting::FlowLightingArgs::Describe(
    engine::TypeBuilder<FlowLightingArgs>& type) {
  // The numbering skips from `color` to `color3`; there is no `color2` to list.
  type.Fields<&FlowLightingArgs::alpha, &FlowLightingArgs::power, &FlowLightingArgs::speed,
              &FlowLightingArgs::color, &FlowLightingArgs::color3, &FlowLightingArgs::color4>();
}

void GameGlobalSettings::EquipFlowLighting::Describe(engine::TypeBuilder<EquipFlowLighting>& type) {
  type.Fields<&EquipFlowLighting::starLevel, &EquipFlowLighting::flowLightingArgs>();
}

void GameGlobalSettings::MiniMapOptions::Describe(engine::TypeBuilder<MiniMapOptions>& type) {
  using Self = MiniMapOptions;
  // `camera` is declared first but registered last, since it goes through `InertFields`, unlike
  // the other template, `characterMark`.
  type.Fields<&Self::characterMark, &Self::selfColor, &Self::friendColor, &Self::opponentColor>()
      .InertFields<&Self::camera>();
}

void GameGlobalSettings::PlannerShadowOptions::Describe(engine::TypeBuilder<PlannerShadowOptions>& type) {
  type.Fields<&PlannerShadowOptions::shadowColor, &PlannerShadowOptions::shadowFalloff>();
}

void GameGlobalSettings::PlanerReflectionOptions::Describe(
    engine::TypeBuilder<PlanerReflectionOptions>& type) {
  type.Fields<&PlanerReflectionOptions::validDistanceToMainCamera>();
}

void GameGlobalSettings::ItemOptions::Describe(engine::TypeBuilder<ItemOptions>& type) {
  type.Fields<&ItemOptions::fearValue, &ItemOptions::hpRatio>();
}

void GameGlobalSettings::CloakLogicSetting::Describe(engine::TypeBuilder<CloakLogicSetting>& type) {
  using Self = CloakLogicSetting;
  // The two shader names are registered as strings, so a name that matches no shader isn't noticed
  // here.
  type.Fields<&Self::enableEyeSight, &Self::characterCloakAlpha, &Self::grassCloakAlpha,
              &Self::characterShader, &Self::shader>();
}

void GameGlobalSettings::Describe(engine::TypeBuilder<GameGlobalSettings>& type) {
  using Self = GameGlobalSettings;
  // Tells the builder of the base class in addition to the C++ inheritance, so a change of the
  // base in the header has to be repeated here.
  type.Base<engine::Component>();
  // Three whole parts are inert: `weaponAIOptions`, `cameraOptions` and `itemOptions`. The static
  // `Instance` and `all_` aren't listed, as they belong to no single object and are kept up by
  // `OnCreated` and `OnDestroyed`. A new part needs an entry in one of the two lists besides its
  // member in the header.
  type.Fields<&Self::rageValueOptions, &Self::playerControllerSetting, &Self::rendererOperatorPriority,
              &Self::postEffectOptions, &Self::shaderControllerOptions, &Self::sceneManagementOptions,
              &Self::weaponHitOptions, &Self::battleFormulaOptions, &Self::attackLockingOptions,
              &Self::characterOptions, &Self::playerOptions, &Self::playerAIOptions, &Self::monsterOptions,
              &Self::rewardOptions, &Self::resourceOptions, &Self::equipFlowLightings, &Self::miniMapOptions,
              &Self::plannerShadowOptions, &Self::planerReflectionOptions, &Self::cloakLogicSetting>()
      .InertFields<&Self::weaponAIOptions, &Self::cameraOptions, &Self::itemOptions>();
}

}  // namespace battle
