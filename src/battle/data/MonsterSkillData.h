// What an attack or skill state of a monster does.
#pragma once

#include "battle/data/AttackTypes.h"
#include "battle/data/StatusEffectInfos.h"
#include "battle/data/TableRow.h"

namespace battle {

struct MonsterSkillData {
  int32_t monsterID = 0;
  std::string stateName;
  EncryptedFloat hitBlood;
  EncryptedFloat hitBloodHPRatio;
  AttackType attackType = AttackType::NormalAttack;
  AttackSkillType attackSkillType = AttackSkillType::MeleeSkill;
  // The attack's own values; the lists whose names start with `projectile` hold the same kinds for
  // its projectiles.
  std::vector<LFloat> efficiencies;
  // This list and the other number lists except `efficiencies` keep empty cells as entries, so an
  // index means the same position as in the table.
  std::vector<EncryptedInt> effectIDs;
  std::vector<EncryptedFloat> tpDamages;
  std::vector<EncryptedFloat> projectileTPDamages;
  std::vector<EncryptedFloat> buffDamages;
  AttackBoxBuffInfo attackBoxBuffInfo;
  std::vector<EncryptedFloat> projectileBuffDamages;
  std::vector<EncryptedFloat> projectileEfficiencies;
  std::vector<EncryptedInt> projectileEffectIDs;
  std::vector<StatusEffectInfo> statusEffects;
  std::vector<StatusEffectBonusEffect> statusEffectBonusEffects;
  // Has the same record type and parser as `statusEffectBonusEffects`; just the column tells them
  // apart.
  std::vector<StatusEffectBonusEffect> statusEffectAgainstBonusEffects;

  void From(const TableRow& row);
};

}  // namespace battle
