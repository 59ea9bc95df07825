// The rules and looks that designers set once for the whole game, on a component of the start-up scene. The
// defaults apply to what that scene leaves out. Shaders and most materials are referred to by name.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "battle/data/AttackTypes.h"
#include "battle/data/CameraTypes.h"
#include "battle/data/HitOnInfo.h"
#include "engine/LayerMask.h"
#include "engine/scene/rendering/Material.h"

namespace battle {

// Groups the settings into nested structs, one per topic, and keeps track of which settings object
// is in force. Each struct has a static `Describe` that names its fields to the type builder; the
// bodies are in GameGlobalSettingsFields.cpp. A new field needs its default here and an entry
// there, because the builder learns only of fields that are listed. `GetPart` copes with a null
// `Instance`, while the other getters need an object to be called on.
class GameGlobalSettings final : public engine::Component {
 public:
  using Color = engine::Color;
  using Vector3 = engine::Vector3;
  using Template = engine::Ref<engine::SceneObject>;

  // Two complete AI sets of the same shape, one for the lobby and one for battle, so that a change
  // in one leaves the other alone.
  struct WeaponAIOptions {
    static void Describe(engine::TypeBuilder<WeaponAIOptions>& type);
    struct AIInfo {
      static void Describe(engine::TypeBuilder<AIInfo>& type);
      WeaponType weaponType = WeaponType::None;
      std::string aiName;
      int32_t priority = 0;
    };
    using WeaponInfo = AIInfo;
    // Binds a list of weapon entries to one role. The entries are `AIInfo` under the alias
    // `WeaponInfo`, so a field added to `AIInfo` shows up here too.
    struct AIRoleSkillInfo {
      static void Describe(engine::TypeBuilder<AIRoleSkillInfo>& type);
      int32_t roleID = 0;
      std::vector<WeaponInfo> weaponInfo;
    };
    struct AISet {
      static void Describe(engine::TypeBuilder<AISet>& type);
      std::vector<AIInfo> mainAIs;
      std::vector<AIInfo> commonAIs;
      std::vector<AIRoleSkillInfo> roleSkillAIs;
    };
    AISet lobbyAI;
    AISet battleAI;
  };

  struct RageValueOptions {
    static void Describe(engine::TypeBuilder<RageValueOptions>& type);
    struct FoodRageValue {
      static void Describe(engine::TypeBuilder<FoodRageValue>& type);
      int32_t foodID = 0;
      int32_t rageValue = 0;
    };
    int32_t attackRageValue = 0;
    int32_t injuredRageValue = 0;
    std::vector<FoodRageValue> foodRageValues;
  };

  struct PlayerControllerSetting {
    static void Describe(engine::TypeBuilder<PlayerControllerSetting>& type);
    bool enableShowAttackRang = true;
    bool enableOtherAttackRange = false;
    bool enableAttackButton = false;
    bool enableChooseSkillDir = true;  // aiming with the skill joystick
  };

  // Priorities of the effects that replace an object's materials for a time. The highest one is shown.
  struct RendererOperatorPriority {
    static void Describe(engine::TypeBuilder<RendererOperatorPriority>& type);
    // With the defaults, cloak (15) covers dissolve (10), which covers occlusion (5). Only the
    // order of the numbers matters for that, and the gaps leave room for further effects in
    // between.
    int32_t occlusionOperator = 5;
    int32_t dissolveOperator = 10;
    int32_t cloakOperator = 15;
  };

  struct PostEffectOptions {
    static void Describe(engine::TypeBuilder<PostEffectOptions>& type);
    bool enableVignetteGlobal = true;
    bool enableMotionBlurGlobal = true;
    bool enableEffectDistortionGlobal = true;
    bool enableBloomGlobal = true;
    bool enableGlowGlobal = true;
    int32_t iterations = 2;
    int32_t downSample = 4;
    float bloomOffset = 2;
    float bloomTransparency = 0.3f;
    float contAvgColor = 0.1f;
    float contrast = 1.1f;
    float saturation = 1.1f;
    int32_t blurIterations = 2;
    int32_t glowSamples = 4;
    float blurSpreadInner = 2;
    float glowAdd = 1.5f;
    float motionBlurPower = 0.1f;
    float motionBlurRange = 40;
    float motionBlurTime = 0.7f;
    float motionBlurLum = 0.01f;
    int32_t effectDistortionSamples = 2;
    float distortionSpeed = 0.08f;
    float distortionForce = 0.013f;
    engine::Ref<engine::Texture> distortionNoiseTex;
  };

  // Counts from 1, so `Exponential` is 2 and `ExponentialSquared` is 3; a stored 0 matches none of
  // the modes.
  enum class FogMode : int32_t { Linear = 1, Exponential, ExponentialSquared };

  struct ShaderControllerOptions {
    static void Describe(engine::TypeBuilder<ShaderControllerOptions>& type);
    Color sceneColor{0.486f, 0.302f, 0.29f, 1};
    Color waterColor{0.553f, 0.349f, 0.349f, 1};
    Color plantColor{0.545f, 0.153f, 0.153f, 1};
    Color groundColor{0.647f, 0.424f, 0.424f, 1};
    float colorSmoothTime = 1.5f;
    float skyBoxSmoothTime = 1.5f;
    float skyBoxSrcRate = 0;
    float skyBoxDestRate = 1;
    Color FogColor{0.486f, 0.188f, 0.188f, 1};
    FogMode fogMode = FogMode::Linear;
    float fogNear = 0;
    float fogFar = 300;
  };

  struct SceneManagementOptions {
    static void Describe(engine::TypeBuilder<SceneManagementOptions>& type);
    bool enableCharacterClip = true;
    float characterClipDistance = 100;
    int32_t winCameraMaxTime = 10;
  };

  struct WeaponHitOptions {
    static void Describe(engine::TypeBuilder<WeaponHitOptions>& type);
    // Two of the members come from the scene and two are worked out: `OnCreated` passes each
    // provider with its `HitOnInfo` to `CharacterUtils::SetupHitOnInfo`. Before that call the two
    // infos hold only their defaults, and `OnCreated` doesn't run again when a provider is
    // replaced later.
    struct HitOption {
      static void Describe(engine::TypeBuilder<HitOption>& type);
      Template hitOnEffectProvider;
      Template hitOnEffectOnParriedProvider;
      // Visual effects and sounds of hits and parried hits, copied from the two provider objects above.
      HitOnInfo hitOnInfo;
      HitOnInfo hitOnInfoOnParried;
    };
    // The key and the data of one row. `weaponType` starts as `None`, so a row left unset is found
    // only when `None` is looked up.
    struct WeaponOption {
      static void Describe(engine::TypeBuilder<WeaponOption>& type);
      WeaponType weaponType = WeaponType::None;
      HitOption option;
    };
    // Searched from the front, so of two rows for the same weapon type the later one has no
    // effect.
    std::vector<WeaponOption> hitOptions;
  };

  struct CameraOptions {
    static void Describe(engine::TypeBuilder<CameraOptions>& type);
    struct CameraStateOptions {
      static void Describe(engine::TypeBuilder<CameraStateOptions>& type);
      float detectInterval = 0.5f;  // seconds
      // The defaults leave a band between the two distances: at 17, a target is beyond the 15 for
      // going in but still within the 20 for going out. The fields are independent floats, so
      // whoever changes one has to keep the band.
      float distanceBattleIn = 15;
      float distanceBattleOut = 20;
    };
    CameraStateOptions cameraStateOptions;
    CameraShakeMode globalShakeMode = CameraShakeMode::None;
    CameraShakeIntensity globalShakeIntensity = CameraShakeIntensity::Normal;
  };

  struct BattleFormulaOptions {
    static void Describe(engine::TypeBuilder<BattleFormulaOptions>& type);
    struct DamageFormula {
      static void Describe(engine::TypeBuilder<DamageFormula>& type);
      float damResFactor = 200;
      float damResFactorByAttackerLevel = 80;
      float critDamFactor = 0.5f;
      float backAttDamFactor = 0.3f;
      float floatAttDamFactor = 0.05f;
      float maxDefenceRate = 1;
      float maxParryRate = 1;
    };
    DamageFormula damageFormula;
    int32_t pauseFramesOnAttack = 0;
    float assistChainDetectRadius = 0;
    // Empty by default, so an index into it needs a check of the size first.
    std::vector<int32_t> pauseFramesOnDamageArr;
    bool enableAssistArmorDamage = false;
    float revertResilienceInterval = 5;  // seconds
  };

  struct AttackLockingOptions {
    static void Describe(engine::TypeBuilder<AttackLockingOptions>& type);
    struct LockWeight {
      static void Describe(engine::TypeBuilder<LockWeight>& type);
      LFloat angle = LFloat::one;
      LFloat distance = LFloat::one;
    };
    // `FromRaw` takes the scaled integer that the fixed-point number stores, not the number
    // itself, so 300000 here isn't an angle of 300000.
    LFloat keepLockingAngle = LFloat::FromRaw(300000);
    LockingPreference defaultLockingPref = LockingPreference::Angle;
    AutoLockInfo defaultLockInfo;
    // Two sets of weights, one for each preference. With the defaults both give angle and distance
    // the same weight of 1, so the sets differ only once the scene sets them.
    LockWeight lockWeightAnglePref;
    LockWeight lockWeightDistancePref;
  };

  struct CharacterOptions {
    static void Describe(engine::TypeBuilder<CharacterOptions>& type);
    struct OnDamagedSetting {
      static void Describe(engine::TypeBuilder<OnDamagedSetting>& type);
      bool enableOnDamagedColor = true;
      // Has no value of its own here: it starts as whatever `Color` starts as.
      Color damageGlowColor;
      LFloat damageColorDuration = LFloat::FromRaw(2000);  // seconds
    };
    struct FactionEffect {
      static void Describe(engine::TypeBuilder<FactionEffect>& type);
      bool enableFactionEffect = false;
      std::string selfFactionEffect;
      std::string friendFactionEffect;
      std::string oppoFactionEffect;
    };
    // Turns a weight class into a multiplier. `med` is 1 by default and so leaves a push as it is,
    // while a weight outside the three fields ends in the `default` branch of `Of` and cancels the
    // push.
    struct WeightFactor {
      static void Describe(engine::TypeBuilder<WeightFactor>& type);
      LFloat min = LFloat::FromRaw(8000);
      LFloat med = LFloat::one;
      LFloat max = LFloat::FromRaw(12000);
      // Returns the factor on how far hits push; 0 for `Imm`, the weight of characters that hits can't move.
      LFloat Of(CharacterWeight weight) const;
    };
    // The state in which a player uses interactive objects of one type.
    struct InteractStateInfo {
      static void Describe(engine::TypeBuilder<InteractStateInfo>& type);
      std::string objectTypeName;
      std::string playerStateName;
    };
    struct DeathDissolveArgs {
      static void Describe(engine::TypeBuilder<DeathDissolveArgs>& type);
      std::string dissolveShader = "Custom/DissolveEffect";
      std::string dissolveMap;
      Color colorA{1, 0.92f, 0.016f, 1};
      Color colorB{1, 0, 0, 1};
      Color colorC{0, 0, 0, 1};
      float factorA = 0.7f;
      float factorB = 0.8f;
      float factorC = 0.9f;
    };
    struct HeadFXArgs {
      static void Describe(engine::TypeBuilder<HeadFXArgs>& type);
      float heightOffset = 0;
      float fxSpace = 0;
    };
    OnDamagedSetting onDamagedSetting;
    FactionEffect factionEffects;
    int32_t maxFuryValue = 100;
    float charcterSafePosY = -10;  // fighters below this height die
    Vector3 hudPivotOffset{0, 1, 0};
    Vector3 floatingPivotOffset{0, 0.5f, 0};
    Vector3 expTipsPivotOffset{1, 0.5f, 0};
    Vector3 creatureLevelUpTipPivotOffest{0, 3, 0};
    Vector3 creatureHangUpTipPivotOffest{0, 1, 0};
    Vector3 creatureTutorialFollowPivotOffest;
    // The ratio that `CanTriggerStateTextDialogue` tests. Moving it to or from 0 also stops or
    // starts the draw, and with it shifts the random numbers that later parts of the simulation
    // get.
    float stateDialogueTextTriggerProbability = 1;
    // Same type, separate values: `GetWeightFlinchFactor` reads this one and
    // `GetWeightFloatFactor` the next, so a character's weight can count differently in the two.
    WeightFactor weightFlinchFactor;
    WeightFactor weightFloatFactor;
    std::vector<std::string> allowedStatesOnLock;
    std::vector<std::string> moveStates;
    std::vector<std::string> accumulatedTagFXNames;
    std::vector<InteractStateInfo> interactStateInfos;
    DeathDissolveArgs deathDissolveArgs;
    HeadFXArgs headFXArgs;
    Template attackBoxCube;
    Template attackBoxSphere;
    engine::LayerMask wallLayer;
    std::string invincibleResistHUDText;
    int32_t invincibleResistHUDSize = 0;
  };

  struct PlayerOptions {
    static void Describe(engine::TypeBuilder<PlayerOptions>& type);
    struct ParabolaAttackSetting {
      static void Describe(engine::TypeBuilder<ParabolaAttackSetting>& type);
      Color parabolaAttackLineColor{0, 1, 0, 1};
      Color parabolaAttackScopeColor{0, 1, 1, 1};
    };
    struct ProtectInfo {
      static void Describe(engine::TypeBuilder<ProtectInfo>& type);
      int32_t damagedCount = 0;
      float damagedTime = 0;
    };
    BaseAudioInfo audioOnGetFood;
    ParabolaAttackSetting parabolaAttackSetting;
    int32_t attackTriggerFrameOffset = 0;
    float respondTimeOfAssRotByOpponent = 0.5f;
    BaseFX playerAttackTargetFX;
    ProtectInfo protectInfo;
    std::vector<int32_t> protectModeTypes;
    std::string protectionState = "Dodge";
    std::string hitGateEffectName = "Gate@fx_guan_attack";
    float hitGateEffectPlayInterval = 0.5f;  // seconds
    Template moveDian;                       // mark in front of the local player; shows the move direction
  };

  struct PlayerAIOptions {
    static void Describe(engine::TypeBuilder<PlayerAIOptions>& type);
    int32_t selfPlayerStrategyLevel = 0;
    int32_t dodgeTargetAvailableFrame = 10;
    // Lower and upper bound in frames, 2 to 10 by default. They are separate plain integers, so a
    // change of one has to keep it on its side of the other.
    int32_t dodgeResponseFrameMin = 2;
    int32_t dodgeResponseFrameMax = 10;
    float dodgeAngleRange = 90;
    int32_t dodgeMaxChargeTimes = 3;
    float dodgeChargeCooldown = 5;
  };

  struct MonsterOptions {
    static void Describe(engine::TypeBuilder<MonsterOptions>& type);
    engine::Ref<engine::Material> monsterFuryMaterial;
    BaseFX armorBrokenFX;
  };

  struct RewardOptions {
    static void Describe(engine::TypeBuilder<RewardOptions>& type);
    // How a dropped thing bounces.
    struct DropArgs {
      static void Describe(engine::TypeBuilder<DropArgs>& type);
      LFloat bornHeight = LFloat::FromRaw(5000);
      // Negative, so it pulls down, against a positive `bornHeight` and positive vertical speeds.
      LFloat gravity = LFloat::FromRaw(-100000);
      LFloat hSpeedMin = LFloat::one;
      LFloat hSpeedMax = LFloat::two;
      LFloat vSpeedMin = LFloat::one;
      LFloat vSpeedMax = LFloat::two;
      LFloat hAttenuation = LFloat::FromRaw(7000);
      LFloat vAttenuation = LFloat::FromRaw(5000);
      LFloat stopSpeedV = LFloat::FromRaw(1000);
    };
    struct RewardPreloadInfo {
      static void Describe(engine::TypeBuilder<RewardPreloadInfo>& type);
      // Belongs to one template, so an entry without a count of its own asks for 5.
      int32_t preloadCount = 5;
      std::string prefabName;
    };
    // The flight of a reward to the player who picked it up.
    LFloat flySpeed = LFloat::FromRaw(150000);
    LFloat flyAceleration = LFloat::FromRaw(50000);
    DropArgs dropArgs;
    std::vector<RewardPreloadInfo> preloadInfos;
  };

  struct ResourceOptions {
    static void Describe(engine::TypeBuilder<ResourceOptions>& type);
    // In seconds, so the default is five minutes.
    float resourceCacheLifetimeInSec = 300;
    // Upper limits per type, not overall: with the defaults, three projectile types can come to 3
    // * 15 = 45 preloaded objects.
    int32_t maxAmountToPreloadPerMonsterType = 6;
    int32_t maxAmountToPreloadPerFoodType = 6;
    int32_t maxAmountToPreloadPerProjectileType = 15;
  };

  // How weapons of one star level shine.
  struct EquipFlowLighting {
    static void Describe(engine::TypeBuilder<EquipFlowLighting>& type);
    // Kept apart from the star level so that `GetEquipFlowLighting` can hand out a pointer to the
    // looks alone. The defaults are all zero, alpha included, so an entry needs its values set.
    struct FlowLightingArgs {
      static void Describe(engine::TypeBuilder<FlowLightingArgs>& type);
      float alpha = 0;
      float power = 0;
      float speed = 0;
      Color color{0, 0, 0, 0};
      Color color3{0, 0, 0, 0};
      Color color4{0, 0, 0, 0};
    };
    // Key of the lookup. The first entry with the level wins, and one left at 0 answers for level
    // 0.
    int32_t starLevel = 0;
    FlowLightingArgs flowLightingArgs;
  };

  struct MiniMapOptions {
    static void Describe(engine::TypeBuilder<MiniMapOptions>& type);
    Template camera;
    Template characterMark;
    Color selfColor;
    Color friendColor{0, 1, 0, 1};
    Color opponentColor{1, 0, 0, 1};
  };

  struct PlannerShadowOptions {
    static void Describe(engine::TypeBuilder<PlannerShadowOptions>& type);
    Color shadowColor{0, 0, 0, 0.6f};
    float shadowFalloff = 0.25f;
  };

  struct PlanerReflectionOptions {
    static void Describe(engine::TypeBuilder<PlanerReflectionOptions>& type);
    float validDistanceToMainCamera = 200;
  };

  struct ItemOptions {
    static void Describe(engine::TypeBuilder<ItemOptions>& type);
    float fearValue = 30;
    float hpRatio = 0.4f;
  };

  // Settings for stealth grass.
  struct CloakLogicSetting {
    static void Describe(engine::TypeBuilder<CloakLogicSetting>& type);
    bool enableEyeSight = false;
    float characterCloakAlpha = 0.5f;
    float grassCloakAlpha = 0.5f;
    std::string characterShader = "Custom/OcclusionTransparentCharacter";
    std::string shader = "Custom/OcclusionTransparent";
  };

  static void Describe(engine::TypeBuilder<GameGlobalSettings>& type);

  WeaponAIOptions weaponAIOptions;
  RageValueOptions rageValueOptions;
  // The newest settings that still exist: those of a scene replace all others until the scene ends. Null
  // before the start-up scene.
  static inline engine::Ref<GameGlobalSettings> Instance;
  // One part of the settings, or its defaults when `Instance` is null. Don't keep the reference beyond the
  // current call.
  template <class T>
  static const T& GetPart(T GameGlobalSettings::*part) {
    // One object per type, built at the first call and kept until the program ends. Being const
    // and without an initializer, it compiles only if `T` gives each plain number, flag or enum a
    // default, so keep that up in new parts.
    static const T defaults;
    // For example, `GetPart(&GameGlobalSettings::itemOptions)` gives a `fearValue` of 30 while
    // `Instance` is null.
    return Instance ? Instance.Get()->*part : defaults;
  }
  PlayerControllerSetting playerControllerSetting;
  RendererOperatorPriority rendererOperatorPriority;
  PostEffectOptions postEffectOptions;
  ShaderControllerOptions shaderControllerOptions;
  SceneManagementOptions sceneManagementOptions;
  WeaponHitOptions weaponHitOptions;
  CameraOptions cameraOptions;
  BattleFormulaOptions battleFormulaOptions;
  AttackLockingOptions attackLockingOptions;
  CharacterOptions characterOptions;
  PlayerOptions playerOptions;
  PlayerAIOptions playerAIOptions;
  MonsterOptions monsterOptions;
  RewardOptions rewardOptions;
  ResourceOptions resourceOptions;
  // A vector instead of a single part, with one entry per star level. It is empty by default, in
  // which case `GetEquipFlowLighting` finds nothing.
  std::vector<EquipFlowLighting> equipFlowLightings;
  MiniMapOptions miniMapOptions;
  PlannerShadowOptions plannerShadowOptions;
  PlanerReflectionOptions planerReflectionOptions;
  ItemOptions itemOptions;
  CloakLogicSetting cloakLogicSetting;

  // Does what the hit getters rely on: until it has run, their infos hold only defaults, and
  // `Instance` doesn't point to this object.
  void OnCreated() override;
  // Has to run for each object that `OnCreated` listed, or the list, and perhaps `Instance`, keeps
  // referring to it.
  void OnDestroyed() override;
  // Null without an option for that weapon.
  HitOnInfo* GetHitOnInfo(WeaponType weaponType);
  // Finds the same row as `GetHitOnInfo`, so the two are null for the same weapon types.
  HitOnInfo* GetHitOnInfoOnParried(WeaponType weaponType);
  // Null without an entry for that level.
  const EquipFlowLighting::FlowLightingArgs* GetEquipFlowLighting(int32_t starLevel) const;
  // Decides by chance whether a character that enters the state shows a speech bubble. Draws a random number
  // of the simulation, unless the probability is 0.
  bool CanTriggerStateTextDialogue(const std::string& stateName) const;
  LFloat GetWeightFlinchFactor(CharacterWeight weight) const;
  LFloat GetWeightFloatFactor(CharacterWeight weight) const;

 private:
  // Shared by both hit getters, so they can't differ in how they choose a row. Not const, because
  // callers can change the settings through the pointer.
  WeaponHitOptions::HitOption* FindHitOption(WeaponType weaponType);

  // Several can be alive at once, as when a scene brings its own settings while those of the
  // start-up scene exist. Only the last entry is in force; the earlier ones wait to take over
  // again.
  static inline std::vector<engine::Ref<GameGlobalSettings>> all_;  // in the order of their creation
};

}  // namespace battle
