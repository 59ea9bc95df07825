// The state in which a character guards. It keeps facing the opponent that was nearest when the state began.
#pragma once

#include "battle/fighters/CharacterBaseState.h"
#include "engine/LifeRef.h"

namespace battle {

class BlockState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<BlockState>& type) { type.Base<CharacterBaseState>(); }
  void OnCreated() override;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void DoAction(AIBehaviors& fsm) override;

 private:
  engine::LifeRef<FightableCharacter> target_;
};

}  // namespace battle
