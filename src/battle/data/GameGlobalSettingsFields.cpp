// What the start-up scene stores of the global settings.
#include "battle/data/GameGlobalSettings.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void GameGlobalSettings::WeaponAIOptions::AIInfo::Describe(engine::TypeBuilder<AIInfo>& type) {
  type.Name("GameGlobalSettings.WeaponAIOptions.AIInfo");
  type.Field("weaponType", &AIInfo::weaponType).Field("aiName", &AIInfo::aiName);
  type.Field("priority", &AIInfo::priority);
}

void GameGlobalSettings::WeaponAIOptions::AIRoleSkillInfo::Describe(
    engine::TypeBuilder<AIRoleSkillInfo>& type) {
  type.Name("GameGlobalSettings.WeaponAIOptions.AIRoleSkillInfo");
  type.Field("roleID", &AIRoleSkillInfo::roleID).Field("weaponInfo", &AIRoleSkillInfo::weaponInfo);
}

void GameGlobalSettings::WeaponAIOptions::AISet::Describe(engine::TypeBuilder<AISet>& type) {
  type.Name("GameGlobalSettings.WeaponAIOptions.AISet");
  type.Field("mainAIs", &AISet::mainAIs).Field("commonAIs", &AISet::commonAIs);
  type.Field("roleSkillAIs", &AISet::roleSkillAIs);
}

void GameGlobalSettings::WeaponAIOptions::Describe(engine::TypeBuilder<WeaponAIOptions>& type) {
  type.Name("GameGlobalSettings.WeaponAIOptions");
  type.Field("lobbyAI", &WeaponAIOptions::lobbyAI).Field("battleAI", &WeaponAIOptions::battleAI);
}

void GameGlobalSettings::RageValueOptions::FoodRageValue::Describe(engine::TypeBuilder<FoodRageValue>& type) {
  type.Name("GameGlobalSettings.RageValueOptions.FoodRageValue");
  type.Field("foodID", &FoodRageValue::foodID).Field("rageValue", &FoodRageValue::rageValue);
}

void GameGlobalSettings::RageValueOptions::Describe(engine::TypeBuilder<RageValueOptions>& type) {
  type.Name("GameGlobalSettings.RageValueOptions");
  type.Field("attackRageValue", &RageValueOptions::attackRageValue);
  type.Field("injuredRageValue", &RageValueOptions::injuredRageValue);
  type.Field("foodRageValues", &RageValueOptions::foodRageValues);
}

void GameGlobalSettings::PlayerControllerSetting::Describe(
    engine::TypeBuilder<PlayerControllerSetting>& type) {
  type.Name("GameGlobalSettings.PlayerControllerSetting");
  type.Field("enableShowAttackRang", &PlayerControllerSetting::enableShowAttackRang);
  type.Field("enableOtherAttackRange", &PlayerControllerSetting::enableOtherAttackRange);
  type.Field("enableAttackButton", &PlayerControllerSetting::enableAttackButton);
  type.Field("enableChooseSkillDir", &PlayerControllerSetting::enableChooseSkillDir);
}

void GameGlobalSettings::RendererOperatorPriority::Describe(
    engine::TypeBuilder<RendererOperatorPriority>& type) {
  type.Name("GameGlobalSettings.RendererOperatorPriority");
  type.Field("occlusionOperator", &RendererOperatorPriority::occlusionOperator);
  type.Field("dissolveOperator", &RendererOperatorPriority::dissolveOperator);
  type.Field("cloakOperator", &RendererOperatorPriority::cloakOperator);
}

void GameGlobalSettings::PostEffectOptions::Describe(engine::TypeBuilder<PostEffectOptions>& type) {
  type.Name("GameGlobalSettings.PostEffectOptions");
  type.Field("enableVignetteGlobal", &PostEffectOptions::enableVignetteGlobal);
  type.Field("enableMotionBlurGlobal", &PostEffectOptions::enableMotionBlurGlobal);
  type.Field("enableEffectDistortionGlobal", &PostEffectOptions::enableEffectDistortionGlobal);
  type.Field("enableBloomGlobal", &PostEffectOptions::enableBloomGlobal);
  type.Field("enableGlowGlobal", &PostEffectOptions::enableGlowGlobal);
  type.Field("iterations", &PostEffectOptions::iterations);
  type.Field("downSample", &PostEffectOptions::downSample);
  type.Field("bloomOffset", &PostEffectOptions::bloomOffset);
  type.Field("bloomTransparency", &PostEffectOptions::bloomTransparency);
  type.Field("contAvgColor", &PostEffectOptions::contAvgColor);
  type.Field("contrast", &PostEffectOptions::contrast).Field("saturation", &PostEffectOptions::saturation);
  type.Field("blurIterations", &PostEffectOptions::blurIterations);
  type.Field("glowSamples", &PostEffectOptions::glowSamples);
  type.Field("blurSpreadInner", &PostEffectOptions::blurSpreadInner);
  type.Field("glowAdd", &PostEffectOptions::glowAdd);
  type.Field("motionBlurPower", &PostEffectOptions::motionBlurPower);
  type.Field("motionBlurRange", &PostEffectOptions::motionBlurRange);
  type.Field("motionBlurTime", &PostEffectOptions::motionBlurTime);
  type.Field("motionBlurLum", &PostEffectOptions::motionBlurLum);
  type.Field("effectDistortionSamples", &PostEffectOptions::effectDistortionSamples);
  type.Field("distortionSpeed", &PostEffectOptions::distortionSpeed);
  type.Field("distortionForce", &PostEffectOptions::distortionForce);
  type.Field("distortionNoiseTex", &PostEffectOptions::distortionNoiseTex);
}

void DescribeType(engine::TypeBuilder<GameGlobalSettings::FogMode>& type) {
  using E = GameGlobalSettings::FogMode;
  type.Name("GameGlobalSettings.FogMode");
  type.Enumerator("Linear", E::Linear).Enumerator("Exponential", E::Exponential);
  type.Enumerator("ExponentialSquared", E::ExponentialSquared);
}

void GameGlobalSettings::ShaderControllerOptions::Describe(
    engine::TypeBuilder<ShaderControllerOptions>& type) {
  type.Name("GameGlobalSettings.ShaderControllerOptions");
  type.Field("sceneColor", &ShaderControllerOptions::sceneColor);
  type.Field("waterColor", &ShaderControllerOptions::waterColor);
  type.Field("plantColor", &ShaderControllerOptions::plantColor);
  type.Field("groundColor", &ShaderControllerOptions::groundColor);
  type.Field("colorSmoothTime", &ShaderControllerOptions::colorSmoothTime);
  type.Field("skyBoxSmoothTime", &ShaderControllerOptions::skyBoxSmoothTime);
  type.Field("skyBoxSrcRate", &ShaderControllerOptions::skyBoxSrcRate);
  type.Field("skyBoxDestRate", &ShaderControllerOptions::skyBoxDestRate);
  type.Field("FogColor", &ShaderControllerOptions::FogColor);
  type.Field("fogMode", &ShaderControllerOptions::fogMode);
  type.Field("fogNear", &ShaderControllerOptions::fogNear).Field("fogFar", &ShaderControllerOptions::fogFar);
}

void GameGlobalSettings::SceneManagementOptions::Describe(engine::TypeBuilder<SceneManagementOptions>& type) {
  type.Name("GameGlobalSettings.SceneManagementOptions");
  type.Field("enableCharacterClip", &SceneManagementOptions::enableCharacterClip);
  type.Field("characterClipDistance", &SceneManagementOptions::characterClipDistance);
  type.Field("winCameraMaxTime", &SceneManagementOptions::winCameraMaxTime);
}

void GameGlobalSettings::WeaponHitOptions::HitOption::Describe(engine::TypeBuilder<HitOption>& type) {
  type.Name("GameGlobalSettings.WeaponHitOptions.HitOption");
  type.Field("hitOnEffectProvider", &HitOption::hitOnEffectProvider);
  type.Field("hitOnEffectOnParriedProvider", &HitOption::hitOnEffectOnParriedProvider);
}

void GameGlobalSettings::WeaponHitOptions::WeaponOption::Describe(engine::TypeBuilder<WeaponOption>& type) {
  type.Name("GameGlobalSettings.WeaponHitOptions.WeaponOption");
  type.Field("weaponType", &WeaponOption::weaponType).Field("option", &WeaponOption::option);
}

void GameGlobalSettings::WeaponHitOptions::Describe(engine::TypeBuilder<WeaponHitOptions>& type) {
  type.Name("GameGlobalSettings.WeaponHitOptions");
  type.Field("hitOptions", &WeaponHitOptions::hitOptions);
}

void GameGlobalSettings::CameraOptions::CameraStateOptions::Describe(
    engine::TypeBuilder<CameraStateOptions>& type) {
  type.Name("GameGlobalSettings.CameraOptions.CameraStateOptions");
  type.Field("detectInterval", &CameraStateOptions::detectInterval);
  type.Field("distanceBattleIn", &CameraStateOptions::distanceBattleIn);
  type.Field("distanceBattleOut", &CameraStateOptions::distanceBattleOut);
}

void GameGlobalSettings::CameraOptions::Describe(engine::TypeBuilder<CameraOptions>& type) {
  type.Name("GameGlobalSettings.CameraOptions");
  type.Field("cameraStateOptions", &CameraOptions::cameraStateOptions);
  type.Field("globalShakeMode", &CameraOptions::globalShakeMode);
  type.Field("globalShakeIntensity", &CameraOptions::globalShakeIntensity);
}

void GameGlobalSettings::BattleFormulaOptions::DamageFormula::Describe(
    engine::TypeBuilder<DamageFormula>& type) {
  type.Name("GameGlobalSettings.BattleFormulaOptions.DamageFormula");
  type.Field("damResFactor", &DamageFormula::damResFactor);
  type.Field("damResFactorByAttackerLevel", &DamageFormula::damResFactorByAttackerLevel);
  type.Field("critDamFactor", &DamageFormula::critDamFactor);
  type.Field("backAttDamFactor", &DamageFormula::backAttDamFactor);
  type.Field("floatAttDamFactor", &DamageFormula::floatAttDamFactor);
  type.Field("maxDefenceRate", &DamageFormula::maxDefenceRate);
  type.Field("maxParryRate", &DamageFormula::maxParryRate);
}

void GameGlobalSettings::BattleFormulaOptions::Describe(engine::TypeBuilder<BattleFormulaOptions>& type) {
  type.Name("GameGlobalSettings.BattleFormulaOptions");
  type.Field("damageFormula", &BattleFormulaOptions::damageFormula);
  type.Field("pauseFramesOnAttack", &BattleFormulaOptions::pauseFramesOnAttack);
  type.Field("assistChainDetectRadius", &BattleFormulaOptions::assistChainDetectRadius);
  type.Field("pauseFramesOnDamageArr", &BattleFormulaOptions::pauseFramesOnDamageArr);
  type.Field("enableAssistArmorDamage", &BattleFormulaOptions::enableAssistArmorDamage);
  type.Field("revertResilienceInterval", &BattleFormulaOptions::revertResilienceInterval);
}

void GameGlobalSettings::AttackLockingOptions::LockWeight::Describe(engine::TypeBuilder<LockWeight>& type) {
  type.Name("GameGlobalSettings.AttackLockingOptions.LockWeight");
  type.Field("angle", &LockWeight::angle).Field("distance", &LockWeight::distance);
}

void GameGlobalSettings::AttackLockingOptions::Describe(engine::TypeBuilder<AttackLockingOptions>& type) {
  type.Name("GameGlobalSettings.AttackLockingOptions");
  type.Field("keepLockingAngle", &AttackLockingOptions::keepLockingAngle);
  type.Field("defaultLockingPref", &AttackLockingOptions::defaultLockingPref);
  type.Field("defaultLockInfo", &AttackLockingOptions::defaultLockInfo);
  type.Field("lockWeightAnglePref", &AttackLockingOptions::lockWeightAnglePref);
  type.Field("lockWeightDistancePref", &AttackLockingOptions::lockWeightDistancePref);
}

void GameGlobalSettings::CharacterOptions::OnDamagedSetting::Describe(
    engine::TypeBuilder<OnDamagedSetting>& type) {
  type.Name("GameGlobalSettings.CharacterOptions.OnDamagedSetting");
  type.Field("enableOnDamagedColor", &OnDamagedSetting::enableOnDamagedColor);
  type.Field("damageGlowColor", &OnDamagedSetting::damageGlowColor);
  type.Field("damageColorDuration", &OnDamagedSetting::damageColorDuration);
}

void GameGlobalSettings::CharacterOptions::FactionEffect::Describe(engine::TypeBuilder<FactionEffect>& type) {
  type.Name("GameGlobalSettings.CharacterOptions.FactionEffect");
  type.Field("enableFactionEffect", &FactionEffect::enableFactionEffect);
  type.Field("selfFactionEffect", &FactionEffect::selfFactionEffect);
  type.Field("friendFactionEffect", &FactionEffect::friendFactionEffect);
  type.Field("oppoFactionEffect", &FactionEffect::oppoFactionEffect);
}

void GameGlobalSettings::CharacterOptions::WeightFactor::Describe(engine::TypeBuilder<WeightFactor>& type) {
  type.Name("GameGlobalSettings.CharacterOptions.WeightFactor");
  type.Field("min", &WeightFactor::min).Field("med", &WeightFactor::med).Field("max", &WeightFactor::max);
}

void GameGlobalSettings::CharacterOptions::InteractStateInfo::Describe(
    engine::TypeBuilder<InteractStateInfo>& type) {
  type.Name("GameGlobalSettings.CharacterOptions.InteractStateInfo");
  type.Field("objectTypeName", &InteractStateInfo::objectTypeName);
  type.Field("playerStateName", &InteractStateInfo::playerStateName);
}

void GameGlobalSettings::CharacterOptions::DeathDissolveArgs::Describe(
    engine::TypeBuilder<DeathDissolveArgs>& type) {
  type.Name("GameGlobalSettings.CharacterOptions.DeathDissolveArgs");
  type.Field("dissolveShader", &DeathDissolveArgs::dissolveShader);
  type.Field("dissolveMap", &DeathDissolveArgs::dissolveMap).Field("colorA", &DeathDissolveArgs::colorA);
  type.Field("colorB", &DeathDissolveArgs::colorB).Field("colorC", &DeathDissolveArgs::colorC);
  type.Field("factorA", &DeathDissolveArgs::factorA).Field("factorB", &DeathDissolveArgs::factorB);
  type.Field("factorC", &DeathDissolveArgs::factorC);
}

void GameGlobalSettings::CharacterOptions::HeadFXArgs::Describe(engine::TypeBuilder<HeadFXArgs>& type) {
  type.Name("GameGlobalSettings.CharacterOptions.HeadFXArgs");
  type.Field("heightOffset", &HeadFXArgs::heightOffset).Field("fxSpace", &HeadFXArgs::fxSpace);
}

void GameGlobalSettings::CharacterOptions::Describe(engine::TypeBuilder<CharacterOptions>& type) {
  type.Name("GameGlobalSettings.CharacterOptions");
  type.Field("onDamagedSetting", &CharacterOptions::onDamagedSetting);
  type.Field("factionEffects", &CharacterOptions::factionEffects);
  type.Field("maxFuryValue", &CharacterOptions::maxFuryValue);
  type.Field("charcterSafePosY", &CharacterOptions::charcterSafePosY);
  type.Field("hudPivotOffset", &CharacterOptions::hudPivotOffset);
  type.Field("floatingPivotOffset", &CharacterOptions::floatingPivotOffset);
  type.Field("expTipsPivotOffset", &CharacterOptions::expTipsPivotOffset);
  type.Field("creatureLevelUpTipPivotOffest", &CharacterOptions::creatureLevelUpTipPivotOffest);
  type.Field("creatureHangUpTipPivotOffest", &CharacterOptions::creatureHangUpTipPivotOffest);
  type.Field("creatureTutorialFollowPivotOffest", &CharacterOptions::creatureTutorialFollowPivotOffest);
  type.Field("stateDialogueTextTriggerProbability", &CharacterOptions::stateDialogueTextTriggerProbability);
  type.Field("weightFlinchFactor", &CharacterOptions::weightFlinchFactor);
  type.Field("weightFloatFactor", &CharacterOptions::weightFloatFactor);
  type.Field("allowedStatesOnLock", &CharacterOptions::allowedStatesOnLock);
  type.Field("moveStates", &CharacterOptions::moveStates);
  type.Field("accumulatedTagFXNames", &CharacterOptions::accumulatedTagFXNames);
  type.Field("interactStateInfos", &CharacterOptions::interactStateInfos);
  type.Field("deathDissolveArgs", &CharacterOptions::deathDissolveArgs);
  type.Field("headFXArgs", &CharacterOptions::headFXArgs);
  type.Field("attackBoxCube", &CharacterOptions::attackBoxCube);
  type.Field("attackBoxSphere", &CharacterOptions::attackBoxSphere);
  type.Field("wallLayer", &CharacterOptions::wallLayer);
  type.Field("invincibleResistHUDText", &CharacterOptions::invincibleResistHUDText);
  type.Field("invincibleResistHUDSize", &CharacterOptions::invincibleResistHUDSize);
}

void GameGlobalSettings::PlayerOptions::ParabolaAttackSetting::Describe(
    engine::TypeBuilder<ParabolaAttackSetting>& type) {
  type.Name("GameGlobalSettings.PlayerOptions.ParabolaAttackSetting");
  type.Field("parabolaAttackLineColor", &ParabolaAttackSetting::parabolaAttackLineColor);
  type.Field("parabolaAttackScopeColor", &ParabolaAttackSetting::parabolaAttackScopeColor);
}

void GameGlobalSettings::PlayerOptions::ProtectInfo::Describe(engine::TypeBuilder<ProtectInfo>& type) {
  type.Name("GameGlobalSettings.PlayerOptions.ProtectInfo");
  type.Field("damagedCount", &ProtectInfo::damagedCount).Field("damagedTime", &ProtectInfo::damagedTime);
}

void GameGlobalSettings::PlayerOptions::Describe(engine::TypeBuilder<PlayerOptions>& type) {
  type.Name("GameGlobalSettings.PlayerOptions");
  type.Field("audioOnGetFood", &PlayerOptions::audioOnGetFood);
  type.Field("parabolaAttackSetting", &PlayerOptions::parabolaAttackSetting);
  type.Field("attackTriggerFrameOffset", &PlayerOptions::attackTriggerFrameOffset);
  type.Field("respondTimeOfAssRotByOpponent", &PlayerOptions::respondTimeOfAssRotByOpponent);
  type.Field("playerAttackTargetFX", &PlayerOptions::playerAttackTargetFX);
  type.Field("protectInfo", &PlayerOptions::protectInfo);
  type.Field("protectModeTypes", &PlayerOptions::protectModeTypes);
  type.Field("protectionState", &PlayerOptions::protectionState);
  type.Field("hitGateEffectName", &PlayerOptions::hitGateEffectName);
  type.Field("hitGateEffectPlayInterval", &PlayerOptions::hitGateEffectPlayInterval);
  type.Field("moveDian", &PlayerOptions::moveDian);
}

void GameGlobalSettings::PlayerAIOptions::Describe(engine::TypeBuilder<PlayerAIOptions>& type) {
  type.Name("GameGlobalSettings.PlayerAIOptions");
  type.Field("selfPlayerStrategyLevel", &PlayerAIOptions::selfPlayerStrategyLevel);
  type.Field("dodgeTargetAvailableFrame", &PlayerAIOptions::dodgeTargetAvailableFrame);
  type.Field("dodgeResponseFrameMin", &PlayerAIOptions::dodgeResponseFrameMin);
  type.Field("dodgeResponseFrameMax", &PlayerAIOptions::dodgeResponseFrameMax);
  type.Field("dodgeAngleRange", &PlayerAIOptions::dodgeAngleRange);
  type.Field("dodgeMaxChargeTimes", &PlayerAIOptions::dodgeMaxChargeTimes);
  type.Field("dodgeChargeCooldown", &PlayerAIOptions::dodgeChargeCooldown);
}

void GameGlobalSettings::MonsterOptions::Describe(engine::TypeBuilder<MonsterOptions>& type) {
  type.Name("GameGlobalSettings.MonsterOptions");
  type.Field("monsterFuryMaterial", &MonsterOptions::monsterFuryMaterial);
  type.Field("armorBrokenFX", &MonsterOptions::armorBrokenFX);
}

void GameGlobalSettings::RewardOptions::DropArgs::Describe(engine::TypeBuilder<DropArgs>& type) {
  type.Name("GameGlobalSettings.RewardOptions.DropArgs");
  type.Field("bornHeight", &DropArgs::bornHeight).Field("gravity", &DropArgs::gravity);
  type.Field("hSpeedMin", &DropArgs::hSpeedMin).Field("hSpeedMax", &DropArgs::hSpeedMax);
  type.Field("vSpeedMin", &DropArgs::vSpeedMin).Field("vSpeedMax", &DropArgs::vSpeedMax);
  type.Field("hAttenuation", &DropArgs::hAttenuation).Field("vAttenuation", &DropArgs::vAttenuation);
  type.Field("stopSpeedV", &DropArgs::stopSpeedV);
}

void GameGlobalSettings::RewardOptions::RewardPreloadInfo::Describe(
    engine::TypeBuilder<RewardPreloadInfo>& type) {
  type.Name("GameGlobalSettings.RewardOptions.RewardPreloadInfo");
  type.Field("preloadCount", &RewardPreloadInfo::preloadCount);
  type.Field("prefabName", &RewardPreloadInfo::prefabName);
}

void GameGlobalSettings::RewardOptions::Describe(engine::TypeBuilder<RewardOptions>& type) {
  type.Name("GameGlobalSettings.RewardOptions");
  type.Field("flySpeed", &RewardOptions::flySpeed).Field("flyAceleration", &RewardOptions::flyAceleration);
  type.Field("dropArgs", &RewardOptions::dropArgs).Field("preloadInfos", &RewardOptions::preloadInfos);
}

void GameGlobalSettings::ResourceOptions::Describe(engine::TypeBuilder<ResourceOptions>& type) {
  type.Name("GameGlobalSettings.ResourceOptions");
  type.Field("resourceCacheLifetimeInSec", &ResourceOptions::resourceCacheLifetimeInSec);
  type.Field("maxAmountToPreloadPerMonsterType", &ResourceOptions::maxAmountToPreloadPerMonsterType);
  type.Field("maxAmountToPreloadPerFoodType", &ResourceOptions::maxAmountToPreloadPerFoodType);
  type.Field("maxAmountToPreloadPerProjectileType", &ResourceOptions::maxAmountToPreloadPerProjectileType);
}

void GameGlobalSettings::EquipFlowLighting::FlowLightingArgs::Describe(
    engine::TypeBuilder<FlowLightingArgs>& type) {
  type.Name("GameGlobalSettings.EquipFlowLighting.FlowLightingArgs");
  type.Field("alpha", &FlowLightingArgs::alpha).Field("power", &FlowLightingArgs::power);
  type.Field("speed", &FlowLightingArgs::speed).Field("color", &FlowLightingArgs::color);
  type.Field("color3", &FlowLightingArgs::color3).Field("color4", &FlowLightingArgs::color4);
}

void GameGlobalSettings::EquipFlowLighting::Describe(engine::TypeBuilder<EquipFlowLighting>& type) {
  type.Name("GameGlobalSettings.EquipFlowLighting");
  type.Field("starLevel", &EquipFlowLighting::starLevel);
  type.Field("flowLightingArgs", &EquipFlowLighting::flowLightingArgs);
}

void GameGlobalSettings::MiniMapOptions::Describe(engine::TypeBuilder<MiniMapOptions>& type) {
  type.Name("GameGlobalSettings.MiniMapOptions");
  type.Field("camera", &MiniMapOptions::camera).Field("characterMark", &MiniMapOptions::characterMark);
  type.Field("selfColor", &MiniMapOptions::selfColor).Field("friendColor", &MiniMapOptions::friendColor);
  type.Field("opponentColor", &MiniMapOptions::opponentColor);
}

void GameGlobalSettings::PlannerShadowOptions::Describe(engine::TypeBuilder<PlannerShadowOptions>& type) {
  type.Name("GameGlobalSettings.PlannerShadowOptions");
  type.Field("shadowColor", &PlannerShadowOptions::shadowColor);
  type.Field("shadowFalloff", &PlannerShadowOptions::shadowFalloff);
}

void GameGlobalSettings::PlanerReflectionOptions::Describe(
    engine::TypeBuilder<PlanerReflectionOptions>& type) {
  type.Name("GameGlobalSettings.PlanerReflectionOptions");
  type.Field("validDistanceToMainCamera", &PlanerReflectionOptions::validDistanceToMainCamera);
}

void GameGlobalSettings::ItemOptions::Describe(engine::TypeBuilder<ItemOptions>& type) {
  type.Name("GameGlobalSettings.ItemOptions");
  type.Field("fearValue", &ItemOptions::fearValue).Field("hpRatio", &ItemOptions::hpRatio);
}

void GameGlobalSettings::CloakLogicSetting::Describe(engine::TypeBuilder<CloakLogicSetting>& type) {
  type.Name("GameGlobalSettings.CloakLogicSetting");
  type.Field("enableEyeSight", &CloakLogicSetting::enableEyeSight);
  type.Field("characterCloakAlpha", &CloakLogicSetting::characterCloakAlpha);
  type.Field("grassCloakAlpha", &CloakLogicSetting::grassCloakAlpha);
  type.Field("characterShader", &CloakLogicSetting::characterShader);
  type.Field("shader", &CloakLogicSetting::shader);
}

void GameGlobalSettings::Describe(engine::TypeBuilder<GameGlobalSettings>& type) {
  type.Name("GameGlobalSettings").Base<engine::Component>();
  type.Field("weaponAIOptions", &GameGlobalSettings::weaponAIOptions);
  type.Field("rageValueOptions", &GameGlobalSettings::rageValueOptions);
  type.Field("playerControllerSetting", &GameGlobalSettings::playerControllerSetting);
  type.Field("rendererOperatorPriority", &GameGlobalSettings::rendererOperatorPriority);
  type.Field("postEffectOptions", &GameGlobalSettings::postEffectOptions);
  type.Field("shaderControllerOptions", &GameGlobalSettings::shaderControllerOptions);
  type.Field("sceneManagementOptions", &GameGlobalSettings::sceneManagementOptions);
  type.Field("weaponHitOptions", &GameGlobalSettings::weaponHitOptions);
  type.Field("cameraOptions", &GameGlobalSettings::cameraOptions);
  type.Field("battleFormulaOptions", &GameGlobalSettings::battleFormulaOptions);
  type.Field("attackLockingOptions", &GameGlobalSettings::attackLockingOptions);
  type.Field("characterOptions", &GameGlobalSettings::characterOptions);
  type.Field("playerOptions", &GameGlobalSettings::playerOptions);
  type.Field("playerAIOptions", &GameGlobalSettings::playerAIOptions);
  type.Field("monsterOptions", &GameGlobalSettings::monsterOptions);
  type.Field("rewardOptions", &GameGlobalSettings::rewardOptions);
  type.Field("resourceOptions", &GameGlobalSettings::resourceOptions);
  type.Field("equipFlowLightings", &GameGlobalSettings::equipFlowLightings);
  type.Field("miniMapOptions", &GameGlobalSettings::miniMapOptions);
  type.Field("plannerShadowOptions", &GameGlobalSettings::plannerShadowOptions);
  type.Field("planerReflectionOptions", &GameGlobalSettings::planerReflectionOptions);
  type.Field("itemOptions", &GameGlobalSettings::itemOptions);
  type.Field("cloakLogicSetting", &GameGlobalSettings::cloakLogicSetting);
}

}  // namespace battle
