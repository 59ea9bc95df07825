// A character that fights: attributes, changes of HP, SP (spent on skills), TP (protects from flinching),
// shield and rage, and the hooks by which status effects, monsters and the stage follow what happens to it.
#pragma once

#include "battle/data/CharacterEnhancement.h"
#include "battle/data/FightContext.h"
#include "battle/data/StatusEffectInfos.h"
#include "battle/fighters/Character.h"
#include "battle/fighters/HPChangeArgs.h"
#include "battle/fighters/ports/DamageReceiver.h"
#include "battle/fighters/ports/PartRef.h"
#include "core/OrderedMap.h"
#include "engine/LifeRef.h"

namespace battle {

class AIBehaviorManager;
class CloakGrass;
struct AttackInfo;
struct LandedHit;
struct PreAttackContext;
struct SkillInitiativeData;
struct StatusEffectShowData;

// `OnReset` is called when a pool has spawned the fighter.
class ICharactertListener {
 public:
  virtual ~ICharactertListener() = default;
  virtual void OnReset() = 0;
};

class FightableCharacter : public Character {
 public:
  // Called with the damage of a hit, which shields reduce, and a text in which they put the name of the
  // status effect that gives the shield.
  using DamageCorrector = engine::Event<int32_t&, std::string&>;

  static void Describe(engine::TypeBuilder<FightableCharacter>& type);

  InvincibleStatusMask globalInvicibleStatus = InvincibleStatusMask::None;  // set by designers

  int32_t crit = 0;
  LFloat critResist;
  LFloat cdTimeBonus;
  LFloat skillCDRecBonus;
  int32_t strategyLevel = 0;  // how well a bot plays
  LFloat flinchFactor = LFloat::one;
  LFloat floatFactor = LFloat::one;

  bool isDead = false;
  bool isMount = false;  // the fighter is ridden by a player
  bool isAttacking = false;
  bool attackBoxShow = false;
  bool isSPLocked = false;
  bool cloaking = false;   // the fighter is hidden by a status effect
  LFloat buffChangeMove;   // added to a speed factor of 1; -1 stops the fighter
  int32_t finalValue = 0;  // the fighter's rage
  InvincibleStatusMask invincibleStatusMask = InvincibleStatusMask::None;
  InvincibleStatusMask invincibleStatusMaskAlways = InvincibleStatusMask::None;
  CharacterStatusMask statusMask = CharacterStatusMask::None;
  // Flags set by the fighter's current state. They are separate from `statusMask`, so that states and status
  // effects don't clear each other's flags.
  CharacterStatusMask stateStatusMask = CharacterStatusMask::None;
  AttackFlag attackFlagStatus{};
  int32_t remainPauseFrames = 0;

  // The fighter that this one hit last, and this one's state at that hit.
  engine::LifeRef<FightableCharacter> injuredCharacter;
  std::string attackState;
  float distanceTarget = 3;
  std::string checkStateName = "Execute";
  int32_t executeSkillID = 20;
  // The last hit taken, for the state dumps that clients compare.
  std::string attackerName;
  LVector3 flinchDirection;
  LVector3 flinchMoveTo;
  LFloat attackFlinch;
  LFloat flinch;
  // The last hit given and taken. The next hit overwrites them, so listeners copy what they keep.
  FightContext lastAttackingContext;
  FightContext lastAttackedContext;

  CharacterEnhancement enhancement;           // the sum of all registered enhancements
  CharacterEnhancement attackingEnhancement;  // for attacks; reset when the fighter enters another state

  // Attributes. Writing one only stores it; use the Change functions for what happens in a battle.
  virtual int32_t faction() const { return faction_; }  // 0 for none
  virtual void faction(int32_t value) { faction_ = value; }
  virtual int32_t characterTeam() const { return values_.characterTeam; }
  virtual void characterTeam(int32_t value) { values_.characterTeam = value; }
  virtual int32_t level() const { return values_.level; }
  void level(int32_t value) { values_.level = value; }
  int32_t curHP() const { return values_.curHP; }
  void curHP(int32_t value) { values_.curHP = value; }
  int32_t curSP() const { return values_.curSP; }
  void curSP(int32_t value) { values_.curSP = value; }
  int32_t curTP() const { return values_.curTP; }
  void curTP(int32_t value) { values_.curTP = value; }
  int32_t curShield() const { return values_.curShield; }
  void curShield(int32_t value) { values_.curShield = value; }
  virtual int32_t maxHP() const { return values_.myMaxHP; }
  void maxHP(int32_t value);
  virtual int32_t maxSP() const { return values_.maxSP; }
  void maxSP(int32_t value) { values_.maxSP = value; }
  virtual int32_t maxTP() const { return values_.maxTP; }
  void maxTP(int32_t value) { values_.maxTP = value; }
  virtual int32_t attack() const { return values_.attack; }
  virtual void attack(int32_t value) { values_.attack = value; }
  virtual int32_t defence() const { return values_.defence; }
  void defence(int32_t value) { values_.defence = value; }
  virtual CharacterGender gender() const { return values_.gender; }
  virtual void gender(CharacterGender value) { values_.gender = value; }
  WeaponType weaponType() const { return WeaponType::None; }
  WeaponType mainWeaponType() const { return WeaponType::None; }
  // Adjusts the pause between attacks that designers set.
  virtual LFloat ScaleAttackIdle(LFloat duration) const { return duration; }
  virtual bool canFallOnDead() const { return false; }
  virtual bool isMonster() const { return false; }
  // Called by SplitState. Creates no copy: only gives a monster that has a spawner the status HasSplitted.
  virtual void Clone(const LVector3& /*position*/, const std::string& /*defaultState*/) {}

  // Hooks, called synchronously within the operation that they report.
  DamageCorrector damageCorrector;
  engine::Event<ChangeStatus, int32_t> onHPChanged;
  engine::Event<ChangeStatus> onSPChanged;
  engine::Event<ChangeStatus> onTPChanged;
  engine::Event<ChangeStatus> onFuryChanged;
  // Arguments: the new state's name, the weapon, the kind of state, the previous state's name.
  engine::Event<const std::string&, WeaponType, StateFlag, const std::string&> onNewState;
  engine::Event<const FightContext&> onAttacking;
  engine::Event<const FightContext&> onAssistAttacking;
  engine::Event<const FightContext&> onAttacked;
  engine::Event<const FightContext&> onParried;
  engine::Event<const FightContext&> onDamaged;
  engine::Event<> onEnterGrass;
  engine::Event<> onExitGrass;
  engine::Event<> onGetWeapon;
  engine::Event<const AttackInfo&> onAttackBoxTriggered;
  engine::Event<const FightContext&, const std::string&, StatusEffectType> onAttackingBuff;
  engine::Event<FightableCharacter*, const std::string&, StatusEffectType> onBuffAdded;
  engine::Event<FightableCharacter*, const std::string&, StatusEffectType> onBuffAdding;
  engine::Event<FightableCharacter*, FightableCharacter&> onDead;  // (attacker, dead fighter)
  engine::Event<> onReceivePuppetGenerated;

  DamageReceiver* damageCom() const { return damageCom_.Get(); }
  AIBehaviorManager* aiBehaviorManager() const;

  bool interactive() const override;
  bool isBuilding() const override;
  bool IsValid() const;
  bool IsBlocked() const;
  bool IsInFrontOf(const FightableCharacter& target, LFloat cosAngle) const;
  bool IsInBackOf(const FightableCharacter& target, LFloat cosAngle) const;
  float GetHpRatio() const;
  // Find a skill by id or state: a player's at the level that the player has learned, a monster's at level 1.
  virtual bool FindSkillData(int32_t /*skillID*/, SkillInitiativeData& /*data*/) const { return false; }
  virtual bool FindSkillData(const std::string& /*stateName*/, SkillInitiativeData& /*data*/) const {
    return false;
  }
  int32_t CalcActualSPCost(const SkillInitiativeData& skillData) const;
  bool ContainsStatus(CharacterStatusMask mask) const { return HasAny(statusMask | stateStatusMask, mask); }
  void AddStatus(CharacterStatusMask mask) {
    statusMask |= mask;
    OnStatusMaskChanged();
  }
  void RemoveStatus(CharacterStatusMask mask) {
    statusMask &= ~mask;
    OnStatusMaskChanged();
  }
  void OverrideInvincibleStatus(InvincibleStatusMask mask) { invincibleStatusMask = mask; }
  void RestoreInvinbleStatus() { invincibleStatusMask = globalInvicibleStatus; }
  bool ContainsInvincibleStatus(InvincibleStatusMask mask) const {
    return HasAny(invincibleStatusMask | invincibleStatusMaskAlways, mask);
  }
  void InitController();
  BaseState* GetIdleState() const;
  void ChangeToIdleState(bool force);

  // Ends a walk whose end a script awaits, also an interrupted one. Returns the function that tells the
  // script; empty if there is no such walk.
  std::function<void()> GiveUpWalk();
  // Whether a lock forbids `state`.
  bool IsHeldFrom(const BaseState& state) const;
  bool MustWaitFor(const BaseState& state) const override;

  // Change a value within its limits; outside a battle and for dead fighters they do nothing. ChangeHP
  // returns the actual change. `maker` is the fighter that causes it, or null.
  int32_t ChangeHP(int32_t amount, FightableCharacter* maker, ChangeStatus status,
                   const std::string& buffName = {}, bool ignoreDeadState = false, int32_t minHP = 0);
  int32_t ChangeHPDefensively(int32_t amount, FightableCharacter* maker, ChangeStatus status,
                              const std::string& buffName, bool ignoreDeadState, int32_t minHP) {
    return ChangeHP(amount, maker, status, buffName, ignoreDeadState, minHP);
  }
  // Pass `ignoreDeadState` = true in a state of the dead: the fighter stays in that state, and its status
  // effects can't save it.
  void Kill(bool ignoreDeadState);
  // Whether the fighter is dead, or a state of the dead is killing it.
  bool IsDying() const { return isDead || values_.isDying; }
  void ChangeSP(int32_t amount, ChangeStatus status);
  void ChangeTP(int32_t amount, ChangeStatus status);
  void ChangeShield(int32_t change);
  void ChangeRageValue(int32_t value);
  // Returns the damage left after shields; `resistedDamage` receives what they absorbed.
  int32_t CorrectDamage(int32_t damage, int32_t& resistedDamage);
  // Freezes the fighter's animation for so many frames after a hit; the simulation goes on.
  void PuaseFrame(int32_t frames);
  static HPChangeEffect StatusToEffect(ChangeStatus status);

  // Called while a hit is resolved.
  bool CanBeFlinched(AttackType attackType, bool ignoreTP) const;
  bool CanBeInjured(AttackType attackType, bool ignoreArmor) const;
  // The context that listeners get for a hit by this fighter, and for one on it.
  FightContext GetAttackingContext(const LandedHit& hit) const;
  FightContext GetAttackedContext(const LandedHit& hit) const;
  // Returns the context that listeners got.
  virtual FightContext OnAttacking(const LandedHit& hit);
  virtual void OnAttacked(const LandedHit& hit);
  void OnParried(const FightContext& context) { onParried(context); }
  void ClearLastAttackingContext() { lastAttackingContext.character = nullptr; }
  virtual void OnPuppetAttacking(const FightContext& /*context*/) {}

  // Immunity to status effects, and status effects that hits give.
  bool TestImmune(const CharacterEffect& buff);
  virtual bool OnTestImmune(const CharacterEffect& buff) const;
  void AddExtraImmnueBuff(const std::string& name);
  void RemoveExtraImmnueBuff(const std::string& name);
  bool TestAdditionalStatusEffectImmnue(const std::string& effectName);
  virtual bool TestAdditionalStatusEffectImmnueImpl(const std::string& /*effectName*/) { return false; }
  // `context` is that of the maker's hit.
  bool AddAttackStatusEffect(const std::string& effectName, int32_t buffLevel, LFloat effectTime,
                             FightableCharacter* maker, const FightContext& context);
  void OnBuffAdded(engine::SceneObject* maker, const std::string& buffName, StatusEffectType type,
                   std::string_view triggerBuffName, bool showFloatingText) override;
  void OnBuffAdding(engine::SceneObject* maker, const std::string& buffName, StatusEffectType type,
                    std::string_view triggerBuffName) override;
  void PlayHeadFXOfBuff(const std::string& buffName);
  void StopHeadFXOfBuff(const std::string& buffName);
  virtual void OnBuffTagTriggered(const StatusEffectShowData& /*data*/) {}
  virtual int32_t GetBuffLevelByStateName(const std::string& /*stateName*/) { return 1; }
  int32_t GetBuffLevel() const { return 1; }
  virtual LFloat GetBuffTimeBonus(const std::string& /*effectName*/) { return LFloat::zero; }
  virtual bool GenerateStatusEffectByStateName(const std::string& /*stateName*/, int32_t /*weaponSlot*/,
                                               int32_t /*prevFrame*/, int32_t /*curFrame*/,
                                               FightableCharacter& /*owner*/) {
    return false;
  }
  virtual void RemoveStatusEffectByStateName(const std::string& /*stateName*/, int32_t /*weaponSlot*/,
                                             int32_t /*curFrame*/, FightableCharacter& /*owner*/) {}

  // Bonuses from status effects, each registered under the name of the effect that gives it.
  void RegisterEnhancement(const std::string& key, const CharacterEnhancement& bundle);
  void UnregisterEnhancement(const std::string& key);
  void AddAttackingEnhancement(const CharacterEnhancement& bundle) { attackingEnhancement.Merge(bundle); }
  void RegisterBattleEnhancement(const std::string& key, PartRef<HitEnhancement> logic);
  void UnregisterBattleEnhancement(const std::string& key);
  // Sums the bonuses that apply to this hit. `data` receives the display data of the first bonus to show on
  // the HUD, `tagData` that of the first one to show as a tag. Both are null if there is none.
  void CalcBattleEnhancement(bool isAttacking, const AttackInfo& attackInfo, FightableCharacter* other,
                             AttackDetailFlag attackDetailFlag, CharacterEnhancement& enh,
                             const StatusEffectShowData*& data, const StatusEffectShowData*& tagData);
  void RegisterExtraBuffTimeBonusRef(const std::string& key, std::span<const TimeBonusBuffData> infos);
  void UnregisterExtraBuffTimeBonusRef(const std::string& key);
  LFloat GetExtraBuffTimeBonus(const std::string& effectName) const;
  virtual LFloat GetAdjustedMoveSpeed(LFloat moveSpeed) const;
  LFloat GetAdjustedFoodPickRadius(LFloat baseRadius) const;

  // The opponent, or friend, that the fighter has locked as the target of its actions; may have died. The
  // searches of `FactionManager` for opponents skip a friend.
  FightableCharacter* lockedOpponent() const { return values_.lockedOpp.Get(); }
  void lockedOpponent(FightableCharacter* opponent);

  // Called by attack states.
  virtual void OnPreAttack(PreAttackContext& context);
  void OnAttack() { attackBoxShow = true; }
  void OnPostAttack(const std::string& stateName, int32_t weaponSlot);
  void OnAttackCast(int32_t curFrame, int32_t attackStartFrame);
  void OnAttackBoxTriggered(const AttackInfo& attackInfo) { onAttackBoxTriggered(attackInfo); }
  virtual bool OnFreeMove(LFloat /*moveSpeed*/, bool /*faceToMoveDir*/) { return false; }
  virtual void SetMovable(bool /*movable*/) {}
  virtual void OnStartSkillShow(float /*shadeDuration*/, float /*portraitDelay*/) {}
  virtual void OnStopSkillShow() {}
  virtual void OnStartAssistSkillShow(const std::string& /*skillName*/, float /*portraitDelay*/) {}
  virtual void OnStopAssistSkillShow() {}
  virtual void OnDeadStateBegin() {}
  virtual void OnDeadStateEnd() {}
  virtual bool IsAwaked(int32_t /*weaponSlot*/) { return false; }
  virtual void EnableBaseFXs(bool /*enabled*/) {}

  // The fighter's projectiles in flight.
  void AddProjectile(engine::SceneObject& projectile);
  void RemoveProjectile(const engine::SceneObject& projectile);
  void ClearProjectiles();

  void RegisterCharacterListener(PartRef<ICharactertListener> listener);

  // The fighter to which this fighter's actions are credited: itself or, for a puppet, its owner.
  virtual FightableCharacter* GetOwner() { return this; }

  // Stealth grass around the fighter. `Player` overrides the virtual functions, as only players hide in it.
  virtual bool IsInCloakGrass() const { return false; }
  virtual bool IsOtherInMyGrass(int32_t /*otherID*/) const { return true; }
  virtual int32_t GetInGrassCount() const { return 0; }
  virtual void OnEnterGrass(CloakGrass& grass);
  virtual void OnPlayExitGrass(CloakGrass& grass);
  void OnGetWeapon() { onGetWeapon(); }

  // Display above the fighter's head.
  bool isFloatingCharInfoEnabled = false;
  HeadInfo* headInfo() const;  // null while the widget shows another fighter
  virtual void SetHeadInfo(engine::Transform* headInfoTR, bool ignoreLvFmt);
  void SetHeadIcon(const std::string& icon);
  void InitUI() override;
  void UnintUI() override;

  void OnResilienceChanged(float change) override;
  void OnFixedUpdate() override;
  void Dump(engine::JsonObject& json) override;
  void DumpBuffer(std::string& text) override;

  void OnCreated() override;
  void OnDestroyed() override;
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

  // ---- Nothing in the program calls these.
  virtual bool acceptBackAttack() const { return true; }
  void SetInvincibleStatusMaskAlways(InvincibleStatusMask mask) { invincibleStatusMaskAlways = mask; }
  void LockSP(bool lock) { isSPLocked = lock; }
  void AddAttackFlag(AttackFlag flag) { attackFlagStatus |= flag; }
  void RemoveAttackFlag(AttackFlag flag) { attackFlagStatus &= ~flag; }
  bool CanAttackFlag() const { return attackFlagStatus != AttackFlag{}; }
  bool ContainsAttackFlag(AttackFlag flag) const { return HasAny(attackFlagStatus, flag); }
  bool IsInjureImmue(int32_t /*type*/) const { return true; }
  virtual bool CanApplyArmorBrokenState() const { return true; }
  LFloat GetDamageOnRace(Race /*race*/) const { return LFloat::zero; }
  LFloat GetDamageByRace(Race /*race*/) const { return LFloat::zero; }
  bool AddBuffWithDamage(const std::string& effectName, int32_t buffDamage, FightableCharacter* maker,
                         bool& armorJustBroken);
  void OnAddAttackingBuff(const std::string& effectName, StatusEffectType type);
  int32_t GetExecuteSkillID() const;
  bool IsNextSkillValidInCurrentState() const { return IsNextSkillValidInState(GetCurrentStateName()); }
  bool IsNextSkillValidInState(std::string_view stateName) const;
  void UnregisterCharacterListener(const PartRef<ICharactertListener>& listener);
  bool IsCharacterInfoEnabled() const { return true; }
  bool IgnoreHPFloatingText(const FightableCharacter* maker) const;

 protected:
  std::optional<BaseState*> ChangeStateHandler(BaseState* curState, BaseState& newState) override;
  void OnStateChanged(BaseState* newState, BaseState* previousState) override;
  void OnLocked() override;

  // Returns true once for each death, so that derived classes report it only once.
  bool TakeDeathNews() { return isDead && !std::exchange(values_.deathIsPassedOn, true); }

  // Called for each change of a value. Derived classes extend the virtual ones.
  virtual void OnStatusMaskChanged() {}
  void OnHPPreChanged(ChangeStatus status, int32_t change) { onHPChanged(status, change); }
  virtual void OnHPChanged(int32_t change);
  virtual void OnDamaged(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                         const std::string& buffName, bool ignoreDeadState, int32_t lastHP);
  void OnTreated(int32_t value, ChangeStatus status, const std::string& buffName);
  virtual void OnSPChanged(int32_t change, ChangeStatus status);
  void OnTPChanged(int32_t change, ChangeStatus status);

 private:
  void OnEnhancementUpdated();
  void UpdatePauseFrame();
  void CheckFallOut();
  void ShowText(const HPChangeArgs* args);
  void ShowDamage(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                  const std::string& buffName);

  // Other classes use the functions above.
  struct Values {
    int32_t characterTeam = -1;
    int32_t level = 1;
    int32_t curHP = 100;
    int32_t curSP = 0;
    int32_t curTP = 0;
    int32_t curShield = 0;
    int32_t myMaxHP = 100;
    int32_t maxSP = 0;
    int32_t maxTP = 0;
    int32_t attack = 1;
    int32_t defence = 0;
    CharacterGender gender{};
    bool isDying = false;
    bool deathIsTold = false;
    bool deathIsPassedOn = false;
    engine::LifeRef<FightableCharacter> lockedOpp;
    int32_t lockOppTimes = 0;  // how often `lockedOpp` was set since the last state dump

    // These maps keep the order in which their entries were registered.
    core::OrderedMap<CharacterEnhancement> enhancementMap;
    core::OrderedMap<PartRef<HitEnhancement>> battleEnhancementMap;
    core::OrderedMap<std::vector<TimeBonusBuffData>> timeBonusBuffs;
    core::OrderedMap<int32_t> extraImmnueBuffs;
  };
  Values values_;
  int32_t faction_ = 0;

  engine::Ref<DamageReceiver> damageCom_;
  engine::Ref<AIBehaviorManager> aiBehaviorManager_;
  engine::Ref<HeadInfo> headInfo_;
  std::string headIcon_;
  std::vector<engine::Ref<engine::SceneObject>> projectileList_;
  std::vector<PartRef<ICharactertListener>> characterListeners_;
};

}  // namespace battle
