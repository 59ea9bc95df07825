// The state machine of a simulated object, stepped once a tick. Its global triggers and those of its current
// state lead from state to state; other code enters a state by name.
//
// A change may start another from inside any of its calls. The inner one completes first, then the outer one
// goes on to the state that it was asked for, leaving whatever the inner one entered if that can be left.
#pragma once

#include "engine/base/Delegate.h"
#include "lockstep/states/AiBehaviorVariable.h"
#include "lockstep/states/AnimationLayer.h"
#include "lockstep/states/BaseState.h"

namespace battle {

class AIBehaviors final : public AIComponent {
 public:
  // Which changes are allowed; "*" stands for every state.
  struct TransitionRule {
    static void Describe(engine::TypeBuilder<TransitionRule>& type);
    std::vector<std::string> fromStates;
    std::vector<std::string> toStates;
    bool operator==(const TransitionRule&) const = default;
  };
  // (current, requested): the state to enter in place of the requested one, none to stay; or no answer, and
  // the change goes on.
  using StateChangeHandler = engine::Delegate<std::optional<BaseState*>(BaseState*, BaseState&)>;

  static void Describe(engine::TypeBuilder<AIBehaviors>& type);

  engine::Ref<BaseState> initialState;
  std::vector<engine::Ref<BaseState>> states;
  std::vector<engine::Ref<BaseTrigger>> triggers;     // tested before those of the current state
  engine::Ref<engine::SceneObject> statesGameObject;  // carries the states and triggers as components
  std::vector<AiBehaviorVariable> userVariables;
  engine::Ref<AnimationReceiver> animationCallbackComponent;

  // Without rules everything is allowed, else what one of them allows.
  std::vector<TransitionRule> transitionRules;
  StateChangeHandler stateChangeHandler;
  engine::Event<BaseState*, BaseState*> onStateChanged;  // (new, previous)

  bool IsActive() const { return isActive_; }
  void SetActive(bool active) { isActive_ = active; }
  // The states are numbered and the initial one was entered; cleared, the next step does so again.
  bool InitStated = false;
  // `enters` is false for whose state must stay as it is.
  void ChangeInitState(bool enters = true);
  void OnFixedUpdate();

  // Out of a pool and back into it: nothing of one life may show in the next.
  void Renew();
  void Retire();

  BaseState* GetCurrentState() const { return currentState_.Get(); }
  BaseState* GetPreviousState() const { return previousState_.Get(); }
  // Null when there is none.
  BaseState* GetStateByName(std::string_view name) const;
  BaseState* GetStateByIndex(size_t index) const;

  // The one way to another state, or anew into the same. `param` may be none.
  void ChangeActiveState(BaseState* newState, const InitParam* param);
  void ChangeActiveStateByName(std::string_view name, const InitParam* param);

  void PlayAnimation(const AIAnimationState* animation);
  void PlayAnimation(std::span<const engine::Ref<AIAnimationState>> animations);

  void Dump(engine::JsonObject& json);
  void DumpBuffer(std::string& text);

  void OnCreated() override;

 private:
  bool CheckTransitionRules(const BaseState* from, const BaseState* to) const;
  BaseState* Redirect(BaseState& newState);
  BaseState* FindEntered() const;
  void InitGlobalTriggers();
  void TestGlobalTriggers();
  // False when the change is off.
  bool LeaveFor(BaseState& newState);

  bool isActive_ = false;
  engine::Ref<BaseState> currentState_;
  engine::Ref<BaseState> previousState_;
  // What it had before the first life of its pooled object, and has again for each.
  struct Original {
    engine::Ref<BaseState> initialState;
    std::vector<engine::Ref<BaseState>> states;
    std::vector<AiBehaviorVariable> userVariables;
  };
  std::optional<Original> original_;
  int32_t changeCount_ = 0;  // asked for since the last dump
};

}  // namespace battle
