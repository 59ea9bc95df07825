// The state machine of a simulated object, stepped once a tick. Its global triggers and those of the current
// state change the state; other code enters a state by name. A change may start another one from inside its
// callbacks. The inner change completes first; then the outer one leaves the state that the inner one
// entered, if allowed, and enters its own.
#pragma once

#include "engine/base/Delegate.h"
#include "lockstep/states/AiBehaviorVariable.h"
#include "lockstep/states/AnimationLayer.h"
#include "lockstep/states/BaseState.h"

namespace battle {

class AIBehaviors final : public AIComponent {
 public:
  // Allows changes from any of `fromStates` to any of `toStates`; "*" matches every state.
  struct TransitionRule {
    static void Describe(engine::TypeBuilder<TransitionRule>& type);
    std::vector<std::string> fromStates;
    std::vector<std::string> toStates;
    const void* effect = nullptr;  // the status effect that the rule belongs to
    bool operator==(const TransitionRule&) const = default;
  };
  // Called with (current, requested). Returns the state to enter instead, null to refuse the change, or
  // nullopt to allow it.
  using StateChangeHandler = engine::Delegate<std::optional<BaseState*>(BaseState*, BaseState&)>;

  static void Describe(engine::TypeBuilder<AIBehaviors>& type);

  engine::Ref<BaseState> initialState;
  std::vector<engine::Ref<BaseState>> states;
  // Global triggers, tested before those of the current state.
  std::vector<engine::Ref<BaseTrigger>> triggers;
  engine::Ref<engine::SceneObject> statesGameObject;  // carries the states and triggers as components
  std::vector<AiBehaviorVariable> userVariables;
  engine::Ref<AnimationReceiver> animationCallbackComponent;
  std::string animationCallbackMethodName;  // not read, as an AnimationReceiver has only one method

  // Empty allows every change; otherwise one rule of each effect must allow it. Doesn't hold for the dead who
  // enter a final state.
  std::vector<TransitionRule> transitionRules;
  StateChangeHandler stateChangeHandler;
  // Whether the object is dead or dying. Empty for objects that can't die.
  engine::Delegate<bool()> isDying;
  engine::Event<BaseState*, BaseState*> onStateChanged;  // arguments: new state, previous state

  bool IsActive() const { return isActive_; }
  void SetActive(bool active) { isActive_ = active; }
  // True once the states are numbered and the initial state was entered. Setting it to false repeats that in
  // the next step.
  bool InitStated = false;
  // Pass `enters` = false to keep the current state.
  void ChangeInitState(bool enters = true);
  void OnFixedUpdate();

  // Leaves the current state for good. Called when the object returns to its pool.
  void Retire();

  BaseState* GetCurrentState() const { return currentState_.Get(); }
  BaseState* GetPreviousState() const { return previousState_.Get(); }
  // Null without such a state.
  BaseState* GetStateByName(std::string_view name) const;
  BaseState* GetStateByIndex(size_t index) const;
  // The machine's state with the name of `state`, which may belong to an AI template; `state` itself without
  // one. Merging a template drops its states whose names the machine already has.
  BaseState* FindNamesake(BaseState* state) const;

  // Enters `newState`, even if it is the current one. All changes go through here. `param` may be null. False
  // if the change was refused or has led to another state; an idle state in place of another one counts as
  // entered.
  bool ChangeActiveState(BaseState* newState, const InitParam* param);
  bool ChangeActiveStateByName(std::string_view name, const InitParam* param);
  // False while the state of `trigger` can't be entered. Such triggers aren't tested: they would keep the
  // current state from acting, and from testing its other triggers.
  bool IsOpen(const BaseTrigger& trigger) const;
  // Whether `transitionRules` allow this change.
  bool CheckTransitionRules(const BaseState* from, const BaseState* to) const;

  void PlayAnimation(const AIAnimationState* animation);
  void PlayAnimation(std::span<const engine::Ref<AIAnimationState>> animations);

  void Dump(engine::JsonObject& json);
  void DumpBuffer(std::string& text);

  void OnCreated() override;

 private:
  bool IsDead() const { return isDying && isDying(); }
  bool IsAllowed(const BaseState* from, const BaseState* to) const;
  bool KeepsTheDead(const BaseState& state) const;
  BaseState* Redirect(BaseState& newState);
  void InitGlobalTriggers();
  void TestGlobalTriggers();
  // Leaves the current state. False cancels the change to `newState`.
  bool LeaveFor(BaseState& newState);

  bool isActive_ = false;
  bool isOnlyShown_ = false;  // see core/OnlyShown.h
  engine::Ref<BaseState> currentState_;
  engine::Ref<BaseState> previousState_;
  const BaseState* stepped_ = nullptr;  // the state whose step is running
  int32_t changeCount_ = 0;             // changes requested since the last dump
};

}  // namespace battle
