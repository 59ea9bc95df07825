// The first and the last states of a character, and of other objects that end by themselves.
#pragma once

#include "battle/combat/CharacterRecoverAmmoState.h"

namespace battle {

// Nothing touches the character until its animation has come far enough.
class BornState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<BornState>& type);
  int32_t enableColliderFromFrame = 0;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
};

// Whoever enters it alive is dead from then on.
class DeadStateEx : public CharacterRecoverAmmoState {
 public:
  static constexpr const char* kRootBone = "Bip001";  // of the model, on which the dead fall
  static void Describe(engine::TypeBuilder<DeadStateEx>& type);
  LFloat duration;  // seconds; the animation may take longer, but below 0 nothing is waited for
  StateKind kind() const override { return StateKind::Dead; }
  bool IsFinal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

class DestroyState : public CharacterBaseState {
 public:
  enum class ExecutionMode : int32_t { OnStateEnd, Delay, DisableAndDelay };
  static void Describe(engine::TypeBuilder<DestroyState>& type);
  ExecutionMode executionMode = ExecutionMode::OnStateEnd;
  LFloat delayTime;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

class DestroySimpleState : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<DestroySimpleState>& type) { type.Base<GameObjectBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

// What dying does to a fighter besides its HP: its effects end, it touches nothing and stands still.
void LayToRest(Character& character);

}  // namespace battle
