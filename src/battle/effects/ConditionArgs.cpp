/*
 * Empties and fills the record of a battle event that conditions read. One record can serve many
 * events, provided that Reset runs before From, which overwrites only some of the values.
 */
#include "battle/effects/ConditionArgs.h"

namespace battle {

const ConditionArgs ConditionArgs::INVALID;

void ConditionArgs::Reset() {
  target = nullptr;
  eventType = BattleEventFlag::None;
  changeStatus = ChangeStatus::None;
  weaponType = attackSkillType = damage = actualDamage = attackerAttack = hpChange = 0;
  attackType = {};
  stateType = StateFlag::None;
  buffType = BuffFlag::None;
  for (std::string* const text : {&selfState, &selfPrevState, &opponentState, &buffName}) text->clear();
}

// Leaves `eventType`, `stateType`, `selfPrevState`, `buffType`, `buffName` and `hpChange` as they
// were; the caller has to set these.
void ConditionArgs::From(const FightContext& context) {
  target = context.character.Get();
  changeStatus = context.changeStatus;
  weaponType = WeaponTypeConverter::ToFlag(context.weaponType);
  attackType = AttackTypeConverter::ToFlag(context.attackType);
  attackSkillType = SkillTypeConverter::ToFlag(context.attackSkillType);
  selfState = context.selfState;
  opponentState = context.opponentState;
  damage = context.damage;
  actualDamage = context.actualDamage;
  attackerAttack = context.attackerAttack;
}

}  // namespace battle
