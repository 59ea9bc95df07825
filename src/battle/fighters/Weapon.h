// A weapon in a player's hand: its skills, its ammunition and how the ammunition refills.
#pragma once

#include "battle/fighters/EquipObj.h"

namespace battle {

class Weapon final : public EquipObj {
 public:
  // The bone of the model that carries the weapon.
  enum class MainWeaponRoot : int32_t { mainWeaponRoot, mainWeaponRoot2, mainWeaponRoot3 };

  static void Describe(engine::TypeBuilder<Weapon>& type);

  engine::Ref<engine::SceneObject> secondaryPrefab;
  MainWeaponRoot mainWeaponRoot = MainWeaponRoot::mainWeaponRoot;

  int32_t weaponID = 0;
  int32_t playerID = 0;
  int32_t slot = 0;
  engine::Ref<engine::SceneObject> secondary;  // piece in the other hand, a copy of `secondaryPrefab`
  const WeaponData* weaponData = nullptr;      // the weapon's table row; null until Init has found it
  int32_t ammo = 0;
  int32_t maxAmmo = 0;
  bool hasInfiniteAmmo = false;
  bool cooldownable = false;
  LFloat maxCDTime;
  LFloat cdTime;  // seconds left of the cooldown
  std::vector<std::shared_ptr<SkillInitiativeData>> weaponSkills;

  void Init() override;
  void Reset();
  void RevertStatus();
  void InitSkills() override;
  void InitSkillInitiativeData();
  void GetAILoadInfos(AILoadInfos& loadInfos, bool loadAsMainAI) override;

  // These functions return the weapon's first skill of one kind, or null.
  const SkillInitiativeData* GetStorageAttackData() const;  // skill that is aimed and can be charged

  // Returns the skill whose charge strengthens the attack in the state `stateName`, or null. The player's
  // input keeps the last charge, so attacks that can't be charged must not use it.
  const SkillInitiativeData* GetChargedSkill(const std::string& stateName) const;
  const SkillInitiativeData* GetbranchAttackData() const;     // skill that costs no ammunition
  const SkillInitiativeData* GetIndicatorAttackData() const;  // skill that is aimed
  bool HasMeleeAttack() const;

  void OnCastSkill(int32_t changeAmmo) override;
  bool IsCastable() const override { return HasAmmo() && CooldownFinished(); }
  bool CanBranchAttack() const override;
  bool HasAmmo() const { return ammo > 0 || hasInfiniteAmmo; }
  void AddAmmo(int32_t amount);
  void RecoverInState(int32_t count) { AddAmmo(count); }
  void TriggerCooldown();
  bool CooldownFinished() const { return !cooldownable || cdTime <= LFloat::zero; }
  bool IsImmediatelyRecovering() const;
  void InterruptAmmoRecover(bool changeWeapon);
  void HideRecoverSlider();
  // Shows or hides both pieces.
  void Show(bool visible);
  // Hides the weapon while it is empty, if its data has `hideOnNoAmmo`.
  void ShowWhileLoaded();

  // Called once a tick for every weapon that a player holds.
  void DoUpdate();

 private:
  const SkillInitiativeData* FindSkill(bool (*fits)(const SkillInitiativeData&)) const;
  void TellAmmo();
  void EndNeedlessRefill();
  LFloat RecoverSpeed() const;
  void HandleImmediatelyRecover(LFloat dt);
  void HandleOverallRecover(LFloat dt);
  void UpdateCD(LFloat dt);
  void RecoverAmmo(LFloat dt);

  LFloat ammoRecoverTimer_;      // seconds counted towards the refill of one shot
  LFloat recoverWaitTimer_;      // seconds counted towards the refill of the whole magazine
  LFloat recoverIntervalTimer_;  // seconds since the last shot
  bool isRecovering_ = false;    // the magazine is being filled
  bool isPauseRecover_ = false;
  bool isReduceAmmo_ = false;  // the last change reduced the ammo
};

}  // namespace battle
