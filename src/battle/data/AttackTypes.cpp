#include "battle/data/AttackTypes.h"

namespace battle {

void DescribeType(engine::TypeBuilder<AttackType>& type) {
  using E = AttackType;
  type.Name("AttackType");
  type.Enumerator("NormalAttack", E::NormalAttack).Enumerator("AmmoAttack", E::AmmoAttack);
  type.Enumerator("SecretAttack", E::SecretAttack);
}

void DescribeType(engine::TypeBuilder<AttackFlag>& type) {
  using E = AttackFlag;
  type.Name("AttackFlag");
  type.Enumerator("NormalAttack", E::NormalAttack).Enumerator("AmmoAttack", E::AmmoAttack);
  type.Enumerator("SecretAttack", E::SecretAttack);
}

void DescribeType(engine::TypeBuilder<AttackSkillType>& type) {
  using E = AttackSkillType;
  type.Name("AttackSkillType");
  type.Enumerator("MeleeSkill", E::MeleeSkill).Enumerator("RangedSkill", E::RangedSkill);
}

void DescribeType(engine::TypeBuilder<AttackDetailFlag>& type) {
  using E = AttackDetailFlag;
  type.Name("AttackDetailFlag");
  type.Enumerator("CritAttack", E::CritAttack).Enumerator("BackAttack", E::BackAttack);
  type.Enumerator("FloatAttack", E::FloatAttack);
}

void DescribeType(engine::TypeBuilder<WeaponType>& type) {
  using E = WeaponType;
  type.Name("WeaponType");
  type.Enumerator("None", E::None).Enumerator("Sword1H", E::Sword1H).Enumerator("Sword2H", E::Sword2H);
  type.Enumerator("Hammer", E::Hammer).Enumerator("Claw", E::Claw).Enumerator("DoubleSword", E::DoubleSword);
  type.Enumerator("Spear", E::Spear).Enumerator("Magic", E::Magic).Enumerator("Glove", E::Glove);
  type.Enumerator("Spike", E::Spike).Enumerator("Tachi", E::Tachi).Enumerator("MachineGun", E::MachineGun);
  type.Enumerator("Sickle", E::Sickle).Enumerator("WarGlaive", E::WarGlaive);
  type.Enumerator("GunSword", E::GunSword).Enumerator("Stick", E::Stick).Enumerator("CNSword", E::CNSword);
  type.Enumerator("Axe", E::Axe).Enumerator("DualGuns", E::DualGuns).Enumerator("Bow", E::Bow);
}

}  // namespace battle
