// States that add little to their bases: standing, being hit, sending an event.
#pragma once

#include "battle/fighters/CharacterBaseState.h"

namespace battle {

// The state in which a character stands.
class IdleStateEx : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<IdleStateEx>& type) { type.Base<CharacterBaseState>(); }
  StateKind GetKind() const override { return StateKind::Idle; }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void DoAction(AIBehaviors& fsm) override;
};

// The state in which a character is hit.
class GotHitStateEx : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<GotHitStateEx>& type) { type.Base<CharacterBaseState>(); }
  StateKind GetKind() const override { return StateKind::GotHit; }
};

// Plays an animation and sends an event to stage and scripts when it begins or ends.
class SendEventState : public AnimationBasedState {
 public:
  static void Describe(engine::TypeBuilder<SendEventState>& type);
  std::string eventName;
  bool sendOnInit = false;
  bool sendOnEnd = true;  // broadcasts `eventName` when the state finishes, not when a trigger ends it early
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void OnStateFinished(AIBehaviors& fsm) override;
};

// A state without animation and effect.
class PlaceholderState : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<PlaceholderState>& type) { type.Base<GameObjectBaseState>(); }
};

// A state that only plays its animation.
class BlankState : public AnimationBasedState {
 public:
  static void Describe(engine::TypeBuilder<BlankState>& type) { type.Base<AnimationBasedState>(); }
};

}  // namespace battle
