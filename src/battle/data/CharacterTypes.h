// Enums about fighters: their properties, changes of their values, status flags, and how to search for them.
#pragma once

#include "battle/data/Flags.h"
#include "engine/TypeBuilder.h"

namespace battle {

enum class CharacterGender : int32_t { Woman = 1, Man = 2 };
enum class CharacterWeight : int32_t { Imm, Min, Med, Max };
enum class Race : int32_t { None, Human, Death, Plant, Demon, Animal, Element, Hero = 7 };

// Why HP, SP (spent on skills) or TP (protects from flinching) change.
enum class ChangeStatus : int32_t {
  None = 0,
  Crit = 1,
  BackAttack = 2,
  FloatAttack = 4,
  BreakAttack = 8,
  BreakTP = 16,
  Parry = 32,
  HitBlood = 64,
  RecSPOnKill = 128,
  RecHPOnDam = 256,
  RecHPOnBlo = 512,
  RecSPOnDam = 1024,
  RecSPOnBlo = 2048,
  RecSPCommon = 4096,
  RecTPCommon = 8192,
  KillSilently = 16384,
  ArmorBroken = 32768
};

enum class CharacterStatusMask : int32_t {
  None = 0,
  Confusing = 1,
  Furious = 2,
  HasSplitted = 4,
  IgnoreAttackDetection = 8,
  IgnoreSPConsumption = 16
};

enum class InvincibleStatusMask : int32_t {
  None = 0,
  Invincible = 1,
  StatusEffectImmune = 2,
  DebuffImmune = 4,
  FlinchImmune = 8
};

// The kind of state that a fighter has just entered; any other kind is None.
enum class StateFlag : int32_t { None = 0, AttackState = 1, IdleState = 2 };

// Where the status effect of a character comes from.
enum class BuffType : int32_t { None, PlayerSkillBuff, FoodBuff, GuardianPetBuff };

enum class CharacterFindMode : int32_t { Closest, Farthest, Random };
// What counts most in the choice of a target to lock.
enum class LockingPreference : int32_t { UseDefault, Angle, Distance };

constexpr bool IsFlags(ChangeStatus) {
  return true;
}
constexpr bool IsFlags(CharacterStatusMask) {
  return true;
}
constexpr bool IsFlags(InvincibleStatusMask) {
  return true;
}
constexpr bool IsFlags(StateFlag) {
  return true;
}

}  // namespace battle
