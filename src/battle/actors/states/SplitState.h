// The state in which a monster is marked as split, at a frame of its animation. No second monster appears.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class SplitState final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<SplitState>& type);
  int32_t delayFrame = 0;
  LFloat splitRadius = LFloat::one;
  std::string defaultState;  // meant as the first state of a second monster; monsters ignore it

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 private:
  bool IsMonster() const { return fightableCharacter && fightableCharacter->isMonster(); }
  void Split();
};

}  // namespace battle
