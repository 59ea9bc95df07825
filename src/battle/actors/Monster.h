// A fighter under AI control, set up from the tables for its kind and level.
#pragma once

#include "battle/actors/BaseEffects.h"
#include "battle/actors/SpawnBond.h"
#include "battle/fighters/FightableCharacter.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class Monster final : public FightableCharacter, public IMonster {
 public:
  // Factors on the monster's values while it is furious.
  struct FuryInfo {
    static void Describe(engine::TypeBuilder<FuryInfo>& type);
    float timeFactor = 1;  // factor on the pause between attacks
    float attackFactor = 1;
    float moveSpeedFactor = 1;
  };

  static void Describe(engine::TypeBuilder<Monster>& type);
  Monster() { FightableCharacter::faction(kFaction); }

  static constexpr int32_t kFaction = 100;  // default faction

  // Set by designers.
  FuryInfo furyInfo;
  engine::Ref<engine::SkinnedMeshRenderer> bodyMesh;  // renderer that shows the fury material
  bool destroyOnDead = true;                          // if false, the dead body stays

  // Name and health bar over the head stay hidden until the monster enters one of these states. If empty,
  // they show at once.
  std::vector<std::string> showHeadInfoStates;
  std::string monsterIcon;
  float baseAttackIdleTimeFactor = 1;
  bool isMachine = false;

  int32_t monsterID = 0;
  int32_t groupID = 0;  // shared by monsters spawned together; the lowest `groupIndex` leads
  int32_t groupIndex = 0;
  std::string monsterName;
  std::string monsterHeadIcon;
  bool isBoss = false;
  float attackIdleTimeFactor = 1;
  const MonsterData* monsterData = nullptr;

  bool Init(MonsterSource& source, const MonsterSpawnInfo& info, const MonsterBonusInfo& bonusInfo) override;
  void InitLocally(const MonsterData& data, int32_t monsterLevel, int32_t strategyLevel,
                   int32_t networkID) override;
  // A monster split off from `original` starts with the HP that `original` has left.
  void SetupMonsterData(const MonsterData& data, const MonsterBonusInfo& bonusInfo, IMonster* original);
  // Called by scripts with new values.
  void UpdateAttributes(const engine::ScriptTable& data);
  void EnableFuryMode(bool enabled);
  // Creates no second monster, only gives this one the status `HasSplitted` if a spawner placed it.
  void Clone(const LVector3& position, const std::string& defaultState) override;
  void ShowHeadInfo(bool show);
  void UpdateHeadInfo();
  void ResetUIData();

  FightableCharacter* GetCharacter() override { return this; }
  int32_t GetNetworkID() const override { return networkID(); }
  int32_t GetMonsterID() const override { return monsterID; }
  int32_t GetLevel() const override { return level(); }
  const MonsterSpawnInfo* GetSpawnInfo() const override { return bond_.info(); }
  void Release() override { FightableCharacter::Release(); }

  bool isMonster() const override { return true; }
  int32_t attack() const override;
  void attack(int32_t value) override { FightableCharacter::attack(value); }
  bool acceptBackAttack() const override { return !isMachine; }
  bool FindSkillData(int32_t skillID, SkillInitiativeData& data) const override;
  bool FindSkillData(const std::string& stateName, SkillInitiativeData& data) const override;
  CharacterGender gender() const override;
  void gender(CharacterGender value) override { FightableCharacter::gender(value); }
  LFloat ScaleAttackIdle(LFloat duration) const override;
  LFloat GetAdjustedMoveSpeed(LFloat moveSpeed) const override;
  bool CanApplyArmorBrokenState() const override { return true; }
  LFloat GetBuffTimeBonus(const std::string& effectName) override;
  bool OnTestImmune(const CharacterEffect& buff) const override;
  bool GenerateStatusEffectByStateName(const std::string& stateName, int32_t weaponSlot, int32_t prevFrame,
                                       int32_t curFrame, FightableCharacter& owner) override;
  void RemoveStatusEffectByStateName(const std::string& stateName, int32_t weaponSlot, int32_t curFrame,
                                     FightableCharacter& owner) override;
  void OnAttacked(const LandedHit& hit) override;
  void OnDeadStateEnd() override;
  void EnableBaseFXs(bool enabled) override;
  void SetHeadInfo(engine::Transform* headInfoTR, bool ignoreLvFmt) override;

  void OnCreated() override;
  void OnDestroyed() override;
  void OnSpawned(engine::ObjectPool& pool) override;
  void OnDespawned(engine::ObjectPool& pool) override;

 protected:
  void OnStateChanged(BaseState* newState, BaseState* previousState) override;
  void OnStatusMaskChanged() override;
  void OnDamaged(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                 const std::string& buffName, bool ignoreDeadState, int32_t lastHP) override;

 private:
  void OnLockPlayerAsOpponent();
  void AddPassiveEffect(const std::vector<std::string>& effects);
  void ShowFuryMaterial(bool show);
  void TellHP();
  void LeaveBattle();

  SpawnBond bond_;
  BaseEffects baseFXInstances_;
  bool deathTold_ = false;
};

}  // namespace battle
