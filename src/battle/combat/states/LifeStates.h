// States for the birth, death and removal of characters, and for the removal of other objects.
#pragma once

#include "battle/combat/CharacterRecoverAmmoState.h"

namespace battle {

// The state in which a character appears. Its collider stays off until the animation reaches a frame.
class BornState : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<BornState>& type);
  int32_t enableColliderFromFrame = 0;
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void DoAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
};

// A character that enters this state alive is killed.
class DeadStateEx : public CharacterRecoverAmmoState {
 public:
  // Name of the model's root bone. Entering a dead state logs an error for a model without it.
  static constexpr const char* kRootBone = "Bip001";
  static void Describe(engine::TypeBuilder<DeadStateEx>& type);
  LFloat duration;  // seconds; the animation may take longer. Below 0 the state ends at once
  StateKind GetKind() const override { return StateKind::Dead; }
  bool IsFinal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

// The state that ends a character: when the state is over, or after a delay.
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

// The state that ends an object which is no character, at once.
class DestroySimpleState : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<DestroySimpleState>& type) { type.Base<GameObjectBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

// Ends the status effects of a dead character, stops it and disables its collider.
void LayToRest(Character& character);

}  // namespace battle
