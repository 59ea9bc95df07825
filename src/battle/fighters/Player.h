// The fighter that a person or a bot controls: this device's player, the others of the match, tutorial
// characters and ridden mounts.
#pragma once

#include "battle/data/PlayerData.h"
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/InputManager.h"
#include "battle/fighters/PlayerStealth.h"
#include "battle/fighters/PreAttackContext.h"
#include "battle/fighters/ports/BotBrain.h"
#include "battle/fighters/ports/ModelAssembly.h"
#include "lockstep/states/CooldownStatus.h"
#include "lockstep/states/PlayerTraits.h"

namespace battle {

class EquipObj;
class Scroll;
class Weapon;
struct PlayerSkillRecords;
struct SkillInitiativeData;

class Player;

// Something in the arena that a player can use: a box, a gate.
class Interactive {
 public:
  virtual ~Interactive() = default;
  virtual bool available() const = 0;
  virtual bool IsReadyToInteract(Player& player) const = 0;
  virtual void Interact(Player& player, std::function<void()> completed) = 0;
  virtual std::string ClassName() const = 0;
};

// A status effect that makes its player's projectiles home in on the target during a part of their flight.
struct ProjectileFollow {
  LFloat startTime;  // flight time in seconds from which projectiles home in
  LFloat endTime;
  bool overrideTarget = false;
  CharacterFindMode targetFindMode = CharacterFindMode::Closest;
  LFloat targetFindRadius;
  bool faceToMoveDir = false;
  // Projectiles home in only if the weapon's ammunition before the attack was in this range.
  int32_t weaponMinAmmo = 0;
  int32_t weaponMaxAmmo = 0;
  LFloat followRatio;
  LFloat followTargetCoefficient = LFloat::one;  // factor on the damage of a homing projectile
};

// A weapon as it was when its holder called a mount.
struct SaveWeapon {
  int32_t weaponID = 0;
  int32_t ammo = 0;
};

// Fires each shot of the weapon a second time.
struct WeaponDoubleAttack {
  int32_t afterFrame = 0;
  LFloat duoAmmoCoefficient;  // factor on the damage of all hits, those of the first shots included
};

class Player final : public FightableCharacter, public PlayerTraits {
 public:
  static void Describe(engine::TypeBuilder<Player>& type);

  Player();
  ~Player() override;

  std::string statusEffectOnRelive;  // set by designers
  // AI template if a bot controls the player, set while a stage loads; empty for "RobotAI".
  std::string robotAIRes;

  PlayerData playerData;
  engine::Ref<Weapon> weapon;
  engine::Ref<Scroll> scroll;
  engine::Ref<EquipObj> equipObj;  // `weapon` or `scroll`, whichever is in use
  CooldownStatus cooldown;
  PlayerStealth stealth{*this};
  engine::Event<> onDeadStateEnd;
  engine::Event<bool> onEnableBaseFXs;
  bool isInTutorial = false;
  bool movable = false;
  bool rotable = false;     // a mount turns in place while this is true
  LVector3 lastMoveDir;     // direction in which a mount runs
  int32_t weaponCount = 0;  // slots up to the last weapon; the next pickup goes into the slot behind them
  engine::LifeRef<Player> lastPlayer;  // a mount's rider
  std::vector<SaveWeapon> lastWeaponInfos;
  int32_t comboCount = 0;
  // Skill settings for bots, set by scripts.
  int32_t rageValue = 0;
  int32_t atkDis = 0;
  int32_t castSkillLevel = 0;
  int32_t secretAtkDis = 0;
  std::string secretBuff;
  int32_t secretBuffLevel = 0;
  int32_t useCount = 0;
  int32_t secretCd = 0;
  // Given by status effects, in the order they came.
  std::vector<const ProjectileFollow*> projectileFollowDatas;
  const ProjectileFollow* projectileFollowData = nullptr;
  const WeaponDoubleAttack* weaponDoubleAttackData = nullptr;
  bool doubleAttack = false;
  // Whether the current attack state was begun by the player's own skill. Such a state doesn't call the mount
  // of a scroll.
  bool usesOwnSkill = false;
  // For a monster with a player's looks: names of status effects that can't affect it.
  std::vector<std::string> immuneBuffs;

  int32_t playerID() const { return playerData.playerID; }
  bool IsValidPlayer() const { return playerID() > 0; }
  bool IsRobot() const override { return playerData.aiEnabled; }
  // Whether this is the device's own player. Nothing simulated may depend on it.
  bool isSelf() const;
  bool hasWeapon() const { return weaponCount > 0; }
  bool resourceCacheable() const { return isSelf() || playerData.resourceCacheable; }
  ModelAssembly* customization() const { return customization_.Get(); }
  BotBrain* robotAI() const { return robotAI_.Get(); }
  void robotAI(BotBrain& brain) { robotAI_ = &brain; }
  InputManager& GetInputManager() { return inputManager_; }
  const InputManager& GetInputManager() const { return inputManager_; }
  bool aiEnabled() const { return aiEnabled_; }
  // Where the player last took a rune; zero if it took none in this battle.
  LVector3 lastGetRunePos() const;
  // Results of the last skill look-ups: of any skill, of the cast one, and of the attack in hand.
  const SkillInitiativeData& skillData() const;
  const SkillInitiativeData& castSkillData() const;
  const SkillInitiativeData& curAttackSkillData() const;
  LFloat cdTimeBonus() const override { return FightableCharacter::cdTimeBonus; }
  LFloat skillCDRecEnh() const override { return enhancement.skillCDRecEnh; }

  // Sets up the player for a battle. Scripts pass its data as `lt`; `options` may be empty.
  void Initialize(const engine::ScriptTable& lt, const engine::ScriptTable& options);
  void SetLuaData(engine::ScriptTable lt) { playerData.SetLuaData(std::move(lt)); }
  void UpdatePlayerData(const engine::ScriptTable& data);
  void InitCharSkillData(const engine::ScriptTable& lt);
  void InitSecretSkillData(const engine::ScriptTable& lt);
  void SwitchTutorialPlayerInfo(const engine::ScriptTable& lt);
  void RegenerateInitialBuffs();
  void GenerateInitialBuffs();
  void SetupComstomization(const CustomizationConfig& config, std::function<void()> completed);
  void SetPositionSafe(const LVector3& position);
  void InitSkillLockInfo(const SkillInitiativeData& skill);

  void EnableAI(bool enabled);
  void SetupRobotAI(const std::string& aiResName, std::function<void()> completed);
  // Returns the name of the AI template to load when `aiResName` is requested. Some characters always use a
  // template of their own; an empty name gives "RobotAI".
  std::string GetRobotAIName(const std::string& aiResName) const;
  // Called by the room for all bots in a fixed order when the stage starts. A bot set up later starts by
  // itself.
  void StartRobotAI();

  void SetMovable(bool value) override { movable = value; }
  void SetRotable(bool value) { rotable = value; }
  bool IsSelfMoving() const;
  void ResetMoveSpeed();
  LFloat GetAdjustedMoveSpeed(LFloat moveSpeed) const override;
  void RelivePlayer(bool force);
  void OnLevelUp();

  // Attacks: aiming, lock-on, skills, calling a mount, showing the weapon.
  void LookAtTarget(PreAttackContext& context);
  bool TryLockTarget(PreAttackContext& context);
  bool IsInLockingDegree(const VTTransform& target) const;
  void OnChangeToSkillState();
  void CallMount();
  void EnableMainWeapon(bool enabled);
  // Shows or hides a part of a weapon. Always hides it while the player holds a scroll or sits on a mount.
  void ShowWeaponPart(engine::SceneObject& part, bool visible);

  // Pickups that the player takes, and interactive objects within its reach.
  void OnEatFood(const VTTransform& food, int32_t foodID);
  void OnSPBallPicked();
  void OnEffectItemPicked(const std::string& effectName);
  void RegisterInteractiveObject(PartRef<Interactive> object);
  void UnregisterInteractiveObject(const PartRef<Interactive>& object);
  PartRef<Interactive> GetCurrentInteractiveObject() const;

  // Overrides of functions that every fighter has.
  int32_t level() const override { return playerData.level; }
  int32_t maxHP() const override { return playerData.maxHP; }
  int32_t maxSP() const override { return playerData.maxSP; }
  int32_t maxTP() const override { return playerData.maxTP; }
  int32_t attack() const override { return playerData.attack; }
  int32_t defence() const override { return playerData.defence; }
  engine::Vector3 fxScale() const override { return playerData.fxScale; }
  int32_t effectRepositoryFlag() const override {
    return FightableCharacter::effectRepositoryFlag() | EffectTemplates::ForPlayer;
  }
  bool isBuilding() const override;
  bool FindSkillData(int32_t skillID, SkillInitiativeData& data) const override;
  bool FindSkillData(const std::string& stateName, SkillInitiativeData& data) const override;
  void LockCharacterAI(bool lock) override;
  void OnPreAttack(PreAttackContext& context) override;
  bool OnFreeMove(LFloat moveSpeed, bool faceToMoveDir) override;
  void OnCastSkill(const std::string& skillStateName, bool castManually) override;
  FightContext OnAttacking(const LandedHit& hit) override;
  void OnAttacked(const LandedHit& hit) override;
  // Reports a hit by the player's puppet like one by the player: status effects that react to the player's
  // hits react to it, too.
  void OnPuppetAttacking(const FightContext& context) override { onAttacking(context); }
  using FightableCharacter::IsCarried;
  void IsCarried(bool carried) override;
  void OnDeadStateBegin() override;
  void OnDeadStateEnd() override;
  void EnableBaseFXs(bool enabled) override;
  int32_t GetBuffLevelByStateName(const std::string& stateName) override;
  LFloat GetBuffTimeBonus(const std::string& effectName) override;
  bool TestAdditionalStatusEffectImmnueImpl(const std::string& effectName) override;
  bool OnTestImmune(const CharacterEffect& buff) const override;
  bool IsAwaked(int32_t weaponSlot) override;
  void OnBuffTagTriggered(const StatusEffectShowData& data) override;
  bool IsInCloakGrass() const override { return cloaking || stealth.GetGrassCount() > 0; }
  bool IsOtherInMyGrass(int32_t otherID) const override { return stealth.IsOtherInMyGrass(otherID); }
  int32_t GetInGrassCount() const override { return stealth.GetGrassCount(); }
  void OnEnterGrass(CloakGrass& grass) override;
  void OnPlayExitGrass(CloakGrass& grass) override;
  void SetHeadInfo(engine::Transform* headInfoTR, bool ignoreLvFmt) override;
  void InitUI() override;
  void UnintUI() override;

  void OnFixedUpdate() override;
  void Dump(engine::JsonObject& json) override;
  void DumpBuffer(std::string& text) override;

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
  void OnDespawned(engine::ObjectPool& pool) override;

 protected:
  void OnHPChanged(int32_t change) override;
  void OnDamaged(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                 const std::string& buffName, bool ignoreDeadState, int32_t lastHP) override;
  void OnSPChanged(int32_t change, ChangeStatus status) override;
  void OnUnlocked() override;

 private:
  void TakeLayer();
  void InitPlayerData(const engine::ScriptTable& lt, const engine::ScriptTable& options);
  void SetupSkillData();
  void GenerateStatusEffectByPassiveSkills();
  std::optional<BaseState*> OnHandleStateChanged(BaseState* previous, BaseState& next);
  void TellInteractiveObject();
  void Walk(const LVector3& direction);
  void MovePlayer();
  void MoveMount();
  void ShowOnMiniMap();
  void AssistCamera(engine::Vector3 lastPos, engine::Vector3 deltaMove);

  InputManager inputManager_;
  const std::unique_ptr<PlayerSkillRecords> skills_;
  engine::Ref<ModelAssembly> customization_;
  engine::Ref<BotBrain> robotAI_;
  bool aiEnabled_ = false;
  std::optional<int32_t> templateLayer_;  // set by TakeLayer
  LFloat lockingDegreeThreshold_;
  // Code path that the last attack took in LookAtTarget, from 1 to 10. For state dumps, which reset it to 0.
  int32_t lookTargetCount_ = 0;
  std::vector<PartRef<Interactive>> interactiveObjects_;  // objects in reach, the newest first
};

}  // namespace battle
