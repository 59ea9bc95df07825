// Kinds of attacks, skills and weapons, and the bits by which conditions test them.
#pragma once

#include "battle/data/Flags.h"
#include "engine/TypeBuilder.h"

namespace battle {

enum class AttackType : int32_t { NormalAttack, AmmoAttack, SecretAttack };
enum class AttackFlag : int32_t { NormalAttack = 1, AmmoAttack = 2, SecretAttack = 4 };
enum class AttackSkillType : int32_t { MeleeSkill, RangedSkill };
enum class DamageType : int32_t { Physical, Magical };
// Circumstances of a single hit.
enum class AttackDetailFlag : int32_t { CritAttack = 1, BackAttack = 2, FloatAttack = 4 };

enum class WeaponType : int32_t {
  None,
  Sword1H,
  Sword2H,
  Hammer,
  Claw,
  DoubleSword,
  Spear,
  Magic,
  Glove,
  Spike,
  Tachi,
  MachineGun,
  Sickle,
  WarGlaive,
  GunSword,
  Stick,
  CNSword,
  Axe,
  DualGuns,
  Bow
};

constexpr bool IsFlags(AttackFlag) {
  return true;
}
constexpr bool IsFlags(AttackDetailFlag) {
  return true;
}

// Convert numbers of the data tables to enums, and enums to flags.
struct AttackTypeConverter {
  static constexpr AttackType From(int32_t v) {
    return v == 1 ? AttackType::AmmoAttack : v == 2 ? AttackType::SecretAttack : AttackType::NormalAttack;
  }
  static constexpr AttackFlag ToFlag(AttackType t) {
    return static_cast<AttackFlag>(1 << static_cast<int>(t));
  }
};
struct SkillTypeConverter {
  static constexpr AttackSkillType From(int32_t v) {
    return v == 1 ? AttackSkillType::RangedSkill : AttackSkillType::MeleeSkill;
  }
  static constexpr int32_t ToFlag(AttackSkillType t) { return 1 << static_cast<int>(t); }
};
struct WeaponTypeConverter {
  // The bit of a weapon type. None gives the highest bit.
  static constexpr int32_t ToFlag(WeaponType t) {
    return static_cast<int32_t>(1u << ((static_cast<uint32_t>(t) - 1) & 31));
  }
};
struct DamageTypeConverter {
  static constexpr DamageType From(int32_t v) { return v == 1 ? DamageType::Magical : DamageType::Physical; }
};

}  // namespace battle
