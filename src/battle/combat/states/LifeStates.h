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
  LFloat duration;  // minimum seconds; the state also waits for the animation's end. Below 0 it ends at once
  StateKind GetKind() const override { return StateKind::Dead; }
  bool IsFinal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

// Removes a character when the animation ends or, in the two `Delay` modes, after `delayTime` if sooner.
class DestroyState : public CharacterBaseState {
 public:
  enum class ExecutionMode : int32_t { OnStateEnd, Delay, DisableAndDelay };
  static void Describe(engine::TypeBuilder<DestroyState>& type);
  ExecutionMode executionMode = ExecutionMode::OnStateEnd;
  LFloat delayTime;
  bool IsFinal() const override { return true; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

// Removes an object that is no character, as soon as the state is entered.
class DestroySimpleState : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<DestroySimpleState>& type) { type.Base<GameObjectBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
};

// Ends the status effects of a dead character, stops it and disables its collider.
void LayToRest(Character& character);

// Kills a fighter that has entered a state of the dead alive. Returns false if a listener has revived or
// released the fighter.
bool DieIn(const AIBehaviors& fsm, FightableCharacter& fighter);

}  // namespace battle
