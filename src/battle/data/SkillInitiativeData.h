// An active skill at one level. The tables keep one record for each; users of a skill work on a copy.
#pragma once

#include "battle/data/StatusEffectInfos.h"
#include "battle/data/TableRow.h"

namespace battle {

// How an attack is aimed; melee attacks aren't.
struct AttackRangeType {
  enum : int32_t { Melee, Sector, Line, Circle };
};
// The value of an attack that charging increases. `Always` increases nothing, but the attack still begins
// when the key is released.
struct StoragePowerType {
  enum : int32_t { None, Hurt, Range, Always = 9 };
};

struct SkillInitiativeData {
  int32_t skillID = 0;  // 0 for none
  int32_t level = 0;
  int32_t toSkillID = 0;
  int32_t attackRangeType = AttackRangeType::Melee;
  bool storageCanBreak = false;  // a charge released too early leads to the idle state
  LFloat attackRangeValue;       // width or angle of the range shown to the player
  int32_t storagePowerType = StoragePowerType::None;
  int32_t indicatorBreakAttack = 0;
  EncryptedInt spRequirement;
  LFloat maxStoreTimes;     // seconds to charge
  LFloat maxStoreMultiple;  // factor on the damage at full charge
  LFloat cdTime;            // seconds
  EncryptedFloat critRatio;
  LFloat attackDistance;
  LFloat lockTargetDistance;
  LFloat alertDistance;
  std::vector<EncryptedFloat> tpDamages;
  std::vector<EncryptedFloat> buffDamages;
  // Damage factors, one for each attack of the skill.
  std::vector<LFloat> efficiencies;
  std::vector<EncryptedInt> effectIDs;
  std::vector<EncryptedFloat> projectileBuffDamages;
  std::vector<EncryptedFloat> projectileTPDamages;
  std::vector<EncryptedFloat> projectileEfficiencies;
  std::vector<EncryptedInt> projectileEffectIDs;
  std::vector<int32_t> forbiddenStages;
  std::vector<StatusEffectInfo> statusEffects;
  std::vector<StatusEffectBonusEffect> statusEffectBonusEffects;
  std::vector<StatusEffectBonusEffect> statusEffectAgainstBonusEffects;
  AttackBoxBuffInfo attackBoxBuffInfo;
  // `stateName`, `skillMask`, `forceCast` and `cdAdjustable` are copied from the skill's SkillBasicData.
  std::string stateName;
  EncryptedInt skillMask;
  bool forceCast = false;
  bool cdAdjustable = false;
  bool addFuryImmediately = false;
  bool autoLockTarget = false;
  int32_t ammoCost = 0;

  bool IsValid() const { return skillID != 0; }
  bool CanCharge() const {
    return storagePowerType == StoragePowerType::Hurt || storagePowerType == StoragePowerType::Range;
  }
  void From(const TableRow& row);
  // Reuses the memory of the lists, so that filling the same record again doesn't allocate.
  void CopyFrom(const SkillInitiativeData& other) { *this = other; }
  void Reset();
};

}  // namespace battle
