// The data of a hit, for the status effects that react to it.
#pragma once

#include "battle/data/AttackTypes.h"
#include "battle/data/CharacterTypes.h"
#include "engine/LifeRef.h"

namespace battle {

class FightableCharacter;

struct FightContext {
  engine::LifeRef<FightableCharacter> character;  // the other fighter of the hit
  ChangeStatus changeStatus = ChangeStatus::None;
  WeaponType weaponType = WeaponType::None;
  AttackType attackType = AttackType::NormalAttack;
  AttackSkillType attackSkillType = AttackSkillType::MeleeSkill;
  std::string selfState;
  std::string opponentState;
  int32_t damage = 0;
  int32_t actualDamage = 0;
  int32_t attackerAttack = 0;
};

}  // namespace battle
