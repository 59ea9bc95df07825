#include "battle/data/BattleEventFlag.h"

namespace battle {

void DescribeType(engine::TypeBuilder<BattleEventFlag>& type) {
  using E = BattleEventFlag;
  type.Name("BattleEventFlag");
  type.Enumerator("None", E::None).Enumerator("OnHPChanged", E::OnHPChanged);
  type.Enumerator("OnSPChanged", E::OnSPChanged).Enumerator("OnTPChanged", E::OnTPChanged);
  type.Enumerator("OnFuryChanged", E::OnFuryChanged).Enumerator("OnAttacking", E::OnAttacking);
  type.Enumerator("OnAttacked", E::OnAttacked).Enumerator("OnDamaged", E::OnDamaged);
  type.Enumerator("OnParried", E::OnParried).Enumerator("OnBuffAdded", E::OnBuffAdded);
  type.Enumerator("OnNewState", E::OnNewState).Enumerator("OnAttackingBuff", E::OnAttackingBuff);
  type.Enumerator("OnBuffAccumulated", E::OnBuffAccumulated).Enumerator("OnAddingBuff", E::OnAddingBuff);
  type.Enumerator("OnPuppetGanerated", E::OnPuppetGanerated);
  type.Enumerator("OnAssistAttacking", E::OnAssistAttacking).Enumerator("OnEnterGrass", E::OnEnterGrass);
  type.Enumerator("OnExitGrass", E::OnExitGrass).Enumerator("OnGetWeapon", E::OnGetWeapon);
}

}  // namespace battle
