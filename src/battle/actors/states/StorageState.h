// The state in which a player charges an attack while the key is held. The player may walk meanwhile.
#pragma once

#include "battle/data/AttackStateInfo.h"
#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class StorageState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<StorageState>& type);
  bool enableFreeMove = false;
  FreeMove freeMove;

  StateKind GetKind() const override { return StateKind::Storage; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) override;

 private:
  bool BreaksOff() const;
};

}  // namespace battle
