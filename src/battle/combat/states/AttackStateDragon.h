// A player's attack with one additional hit window.
#pragma once

#include "battle/combat/AttackStateEx.h"

namespace battle {

class AttackStateDragon final : public AttackStateEx {
 public:
  static void Describe(engine::TypeBuilder<AttackStateDragon>& type);
  AttackInfo dragonBaseAttack;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 protected:
  void UndoAttack() override;
};

}  // namespace battle
