// The part of a skill that one hit needs.
#pragma once

#include "battle/data/AttackTypes.h"
#include "battle/data/StatusEffectInfos.h"

namespace battle {

struct SkillDetail {
  AttackType attackType = AttackType::NormalAttack;
  AttackSkillType attackSkillType = AttackSkillType::MeleeSkill;
  int32_t tpDamage = 0;
  int32_t buffDamage = 0;
  LFloat efficiency;
  int32_t effectID = 0;
  int32_t projectileBuffDamage = 0;
  int32_t projectileTPDamage = 0;
  float projectileEfficiency = 0;
  int32_t projectileEffectID = 0;
  float critRatio = 0;
  int32_t spRecOnTarDead = 0;
  float hitBlood = 0;
  float hitBloodHPRatio = 0;
  int32_t furyIncreasement = 0;
  int32_t hitsIncreasement = 0;
  AttackBoxBuffInfo attackBoxBuffInfo;
  std::vector<StatusEffectBonusEffect> buffAgainstBonusEffects;

  // The kinds of attack and skill stay.
  void Reset();
};

}  // namespace battle
