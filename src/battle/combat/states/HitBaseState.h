// The base of states in which a character is thrown about. Meanwhile its body is on the `Float` layer.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

class HitBaseState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<HitBaseState>& type);
  LFloat stateTotalTime = LFloat::one;

  // Set by derived states: 2 for a medium hit, 3 for a hard one.
  int32_t hitIntensity = 0;
  bool isOnGround = false;

  StateKind GetKind() const override { return StateKind::Thrown; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;

 protected:
  bool CanRestoreStatus() const { return !restored_ && isOnGround; }
  bool IsAbleToDodgeFloor() const { return false; }
  // Null if the state has fewer animations.
  AIAnimationState* GetAnimState(size_t index) const {
    return index < animationStates.size() ? animationStates[index].Get() : nullptr;
  }
  template <class T>
  const T& GetCurrentArgs(const T& min, const T& med, const T& max) const {
    return hitIntensity == 2 ? med : hitIntensity == 3 ? max : min;
  }
  float floatFactor() const { return fightableCharacter ? fightableCharacter->floatFactor.ToFloat() : 1; }
  void RestoreStatus();

 private:
  bool restored_ = true;
};

}  // namespace battle
