// The battle events that status effects listen to, one bit each, and which of them carry which data.
#pragma once

#include "battle/data/Flags.h"
#include "engine/TypeBuilder.h"

namespace battle {

// Each event has its own bit, so one int32_t can hold any set of them. Bits 0 to 17 are taken;
// another event needs a free bit from 18 on.
enum class BattleEventFlag : int32_t {
  None = 0,
  OnHPChanged = 1 << 0,
  OnSPChanged = 1 << 1,
  OnTPChanged = 1 << 2,
  OnFuryChanged = 1 << 3,
  OnAttacking = 1 << 4,
  OnAttacked = 1 << 5,
  OnDamaged = 1 << 6,
  OnParried = 1 << 7,
  OnBuffAdded = 1 << 8,
  OnNewState = 1 << 9,
  OnAttackingBuff = 1 << 10,
  OnBuffAccumulated = 1 << 11,
  OnAddingBuff = 1 << 12,
  OnPuppetGanerated = 1 << 13,
  OnAssistAttacking = 1 << 14,
  OnEnterGrass = 1 << 15,
  OnExitGrass = 1 << 16,
  OnGetWeapon = 1 << 17
};
// Marks the enum as a set of bits. The masks below join its values with |, which a scoped enum
// lacks by itself.
constexpr bool IsFlags(BattleEventFlag) {
  return true;
}

struct Flags {
  using enum BattleEventFlag;
  static constexpr BattleEventFlag AttackType =
      OnAttacking | OnAssistAttacking | OnAttacked | OnDamaged | OnParried | OnAttackingBuff;
  // Contains all of AttackType: its bits 4, 5, 6, 7, 10 and 14 give 17648, and the four value
  // changes add 15, which makes 17663.
  static constexpr BattleEventFlag ChangeStatus =
      AttackType | OnHPChanged | OnSPChanged | OnTPChanged | OnFuryChanged;
  // Unlike AttackType, this has OnNewState and lacks OnAssistAttacking.
  static constexpr BattleEventFlag WeaponType =
      OnAttacking | OnAttacked | OnDamaged | OnParried | OnNewState | OnAttackingBuff;
  static constexpr BattleEventFlag StateType = OnNewState;
  static constexpr BattleEventFlag SelfStates = AttackType | StateType;
  static constexpr BattleEventFlag OpponentStates = AttackType;
  static constexpr BattleEventFlag SelfStatesEx = OnNewState;
  // OnAttackingBuff is also in AttackType, so one event can match both masks.
  static constexpr BattleEventFlag BuffType = OnBuffAdded | OnAttackingBuff | OnAddingBuff;
  static constexpr BattleEventFlag PuppetType = OnPuppetGanerated;
};

}  // namespace battle
