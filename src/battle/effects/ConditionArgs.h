// Data of a battle event: what the conditions of a status effect see of it, and what its actions get.
#pragma once

#include "battle/data/BattleEventFlag.h"
#include "battle/fighters/FightableCharacter.h"

namespace battle {

enum class BuffFlag : int32_t { None = 0, Buff = 1, Debuff = 2 };
constexpr bool IsFlags(BuffFlag) {
  return true;
}

struct ConditionArgs {
  // For conditions that are tested outside any event.
  static const ConditionArgs INVALID;

  engine::Ref<FightableCharacter> target;  // the other fighter of the event
  BattleEventFlag eventType = BattleEventFlag::None;
  ChangeStatus changeStatus = ChangeStatus::None;
  int32_t weaponType = 0;  // bit flag of a WeaponType; `attackType` and `attackSkillType` are bit flags, too
  AttackFlag attackType{};
  int32_t attackSkillType = 0;
  int32_t damage = 0;
  int32_t actualDamage = 0;
  int32_t attackerAttack = 0;
  StateFlag stateType = StateFlag::None;
  std::string selfState;
  std::string selfPrevState;
  std::string opponentState;
  BuffFlag buffType = BuffFlag::None;
  std::string buffName;
  int32_t hpChange = 0;

  // Clears all values, but keeps the memory of the strings.
  void Reset();
  void From(const FightContext& context);
};

struct ActionArgs {
  int32_t damage = 0;
  int32_t actualDamage = 0;
  int32_t attackerAttack = 0;
  int32_t makerAttack = 0;
  int32_t totalDamage = 0;
  int32_t totalActualDamage = 0;
  std::string buffName;
};

}  // namespace battle
