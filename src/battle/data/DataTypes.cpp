/*
 * Makes the data types of the battle layer known to the engine in one call. It passes the records
 * and enums as template arguments to engine::AddTypes, in groups, and then has the table records
 * and managers registered. What a record exposes is decided in its own Describe; here it is only
 * decided that the type is registered at all.
 */
#include "battle/data/DataTypes.h"

#include "battle/data/AttackScopeInfo.h"
#include "battle/data/BattleEventFlag.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/StateLoopInfo.h"

namespace battle {

void RegisterDataTypes() {
  // Records and enums whose values designers set.
  engine::AddTypes<BaseFX, StateFX, BaseAudioInfo, AudioInfo>();
  // A nested enum or record, such as AttackInfo::FlinchDirMode or LayerInfo::Layer, has an entry
  // of its own beside the type that contains it. When a record here gets a new nested type that
  // designers set, add that type too.
  engine::AddTypes<AttackType, AttackFlag, AttackSkillType, AttackDetailFlag, WeaponType, CharacterGender,
                   CharacterWeight, Race, ChangeStatus, CharacterStatusMask, InvincibleStatusMask, StateFlag,
                   BuffType, CharacterFindMode, LockingPreference, BattleEventFlag, CameraShakeMode,
                   CameraShakeIntensity, BattleCameraArgs, BattleCameraInfo, HitOnFX, HitOnAudio,
                   AttackBoxType, AttackBoxLayer, AttackInfo::FlinchDirMode, AttackInfo, AttackScopeInfo,
                   SectorInfo, LineInfo, ParabolaInfo, ProjectileInfo, BatchProjectileInfo::BaseDirectionMode,
                   BatchProjectileInfo::DirectionMode, BatchProjectileInfo::FacingMode, BatchProjectileInfo,
                   BatchProjectileInfoByTime, PlacePointInfo::SelctionType, PlacePointInfo,
                   ProjectileAttackInfo, AttackBuffInfo::Target, AttackBuffInfo, StateLoopInfo, FreeMove,
                   Recoil, LayerInfo::Layer, LayerInfo, FaceTargetInfo, SkillShowInfo, AssistSkillShowInfo,
                   AutoLockInfo, AnimOverrideInfo>();
  using S = GameGlobalSettings;
  // The option groups of the global settings, down to the records nested two levels deep. Inner
  // types stand before the type that encloses them, as with AIInfo, AISet and then
  // WeaponAIOptions, and GameGlobalSettings itself comes last.
  engine::AddTypes<
      S::WeaponAIOptions::AIInfo, S::WeaponAIOptions::AIRoleSkillInfo, S::WeaponAIOptions::AISet,
      S::WeaponAIOptions, S::RageValueOptions::FoodRageValue, S::RageValueOptions, S::PlayerControllerSetting,
      S::RendererOperatorPriority, S::PostEffectOptions, S::FogMode, S::ShaderControllerOptions,
      S::SceneManagementOptions, S::WeaponHitOptions::HitOption, S::WeaponHitOptions::WeaponOption,
      S::WeaponHitOptions, S::CameraOptions::CameraStateOptions, S::CameraOptions,
      S::BattleFormulaOptions::DamageFormula, S::BattleFormulaOptions, S::AttackLockingOptions::LockWeight,
      S::AttackLockingOptions, S::CharacterOptions::OnDamagedSetting, S::CharacterOptions::FactionEffect,
      S::CharacterOptions::WeightFactor, S::CharacterOptions::InteractStateInfo,
      S::CharacterOptions::DeathDissolveArgs, S::CharacterOptions::HeadFXArgs, S::CharacterOptions,
      S::PlayerOptions::ParabolaAttackSetting, S::PlayerOptions::ProtectInfo, S::PlayerOptions,
      S::PlayerAIOptions, S::MonsterOptions, S::RewardOptions::DropArgs, S::RewardOptions::RewardPreloadInfo,
      S::RewardOptions, S::ResourceOptions, S::EquipFlowLighting::FlowLightingArgs, S::EquipFlowLighting,
      S::MiniMapOptions, S::PlannerShadowOptions, S::PlanerReflectionOptions, S::ItemOptions,
      S::CloakLogicSetting, GameGlobalSettings>();
  // Callers need only RegisterDataTypes, since this call brings in the types of the tables.
  // Calling both from outside would register those twice.
  RegisterDataManagers();
}

}  // namespace battle
