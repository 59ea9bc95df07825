// A hit that has changed the defender's HP, as passed to the callbacks of both fighters. Valid only during
// the current call.
#pragma once

#include <string>

#include "battle/data/AttackTypes.h"
#include "battle/data/CharacterTypes.h"

namespace battle {

class FightableCharacter;

struct LandedHit {
  FightableCharacter& attacker;
  FightableCharacter& defender;
  std::string attackStateName;  // the attacker's state
  AttackType attackType = AttackType::NormalAttack;
  AttackSkillType attackSkillType = AttackSkillType::MeleeSkill;
  int32_t damage = 0;        // damage that got past shields
  int32_t actualDamage = 0;  // HP that the defender lost
  ChangeStatus status = ChangeStatus::None;
};

}  // namespace battle
