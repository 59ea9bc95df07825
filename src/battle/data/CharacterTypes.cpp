#include "battle/data/CharacterTypes.h"

namespace battle {

void DescribeType(engine::TypeBuilder<CharacterGender>& type) {
  using E = CharacterGender;
  type.Name("CharacterGender");
  type.Enumerator("Woman", E::Woman).Enumerator("Man", E::Man);
}

void DescribeType(engine::TypeBuilder<CharacterWeight>& type) {
  using E = CharacterWeight;
  type.Name("CharacterWeight");
  type.Enumerator("Imm", E::Imm).Enumerator("Min", E::Min).Enumerator("Med", E::Med);
  type.Enumerator("Max", E::Max);
}

void DescribeType(engine::TypeBuilder<Race>& type) {
  using E = Race;
  type.Name("Race");
  type.Enumerator("None", E::None).Enumerator("Human", E::Human).Enumerator("Death", E::Death);
  type.Enumerator("Plant", E::Plant).Enumerator("Demon", E::Demon).Enumerator("Animal", E::Animal);
  type.Enumerator("Element", E::Element).Enumerator("Hero", E::Hero);
}

void DescribeType(engine::TypeBuilder<ChangeStatus>& type) {
  using E = ChangeStatus;
  type.Name("ChangeStatus");
  type.Enumerator("None", E::None).Enumerator("Crit", E::Crit).Enumerator("BackAttack", E::BackAttack);
  type.Enumerator("FloatAttack", E::FloatAttack).Enumerator("BreakAttack", E::BreakAttack);
  type.Enumerator("BreakTP", E::BreakTP).Enumerator("Parry", E::Parry).Enumerator("HitBlood", E::HitBlood);
  type.Enumerator("RecSPOnKill", E::RecSPOnKill).Enumerator("RecHPOnDam", E::RecHPOnDam);
  type.Enumerator("RecHPOnBlo", E::RecHPOnBlo).Enumerator("RecSPOnDam", E::RecSPOnDam);
  type.Enumerator("RecSPOnBlo", E::RecSPOnBlo).Enumerator("RecSPCommon", E::RecSPCommon);
  type.Enumerator("RecTPCommon", E::RecTPCommon).Enumerator("KillSilently", E::KillSilently);
  type.Enumerator("ArmorBroken", E::ArmorBroken);
}

void DescribeType(engine::TypeBuilder<CharacterStatusMask>& type) {
  using E = CharacterStatusMask;
  type.Name("CharacterStatusMask");
  type.Enumerator("None", E::None).Enumerator("Confusing", E::Confusing).Enumerator("Furious", E::Furious);
  type.Enumerator("HasSplitted", E::HasSplitted);
  type.Enumerator("IgnoreAttackDetection", E::IgnoreAttackDetection);
  type.Enumerator("IgnoreSPConsumption", E::IgnoreSPConsumption);
}

void DescribeType(engine::TypeBuilder<InvincibleStatusMask>& type) {
  using E = InvincibleStatusMask;
  type.Name("InvincibleStatusMask");
  type.Enumerator("None", E::None).Enumerator("Invincible", E::Invincible);
  type.Enumerator("StatusEffectImmune", E::StatusEffectImmune).Enumerator("DebuffImmune", E::DebuffImmune);
  type.Enumerator("FlinchImmune", E::FlinchImmune);
}

void DescribeType(engine::TypeBuilder<StateFlag>& type) {
  using E = StateFlag;
  type.Name("StateFlag");
  type.Enumerator("None", E::None).Enumerator("AttackState", E::AttackState);
  type.Enumerator("IdleState", E::IdleState);
}

void DescribeType(engine::TypeBuilder<BuffType>& type) {
  using E = BuffType;
  type.Name("BuffType");
  type.Enumerator("None", E::None).Enumerator("PlayerSkillBuff", E::PlayerSkillBuff);
  type.Enumerator("FoodBuff", E::FoodBuff).Enumerator("GuardianPetBuff", E::GuardianPetBuff);
}

void DescribeType(engine::TypeBuilder<CharacterFindMode>& type) {
  using E = CharacterFindMode;
  type.Name("CharacterFindMode");
  type.Enumerator("Closest", E::Closest).Enumerator("Farthest", E::Farthest).Enumerator("Random", E::Random);
}

void DescribeType(engine::TypeBuilder<LockingPreference>& type) {
  using E = LockingPreference;
  type.Name("LockingPreference");
  type.Enumerator("UseDefault", E::UseDefault).Enumerator("Angle", E::Angle);
  type.Enumerator("Distance", E::Distance);
}

}  // namespace battle
