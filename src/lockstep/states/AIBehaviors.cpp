#include "lockstep/states/AIBehaviors.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "lockstep/states/PlayerTraits.h"

// Loops in this file go by index, as every virtual call may replace the list.
namespace battle {
namespace {

// Leaving a state may enter another one, which must be left too. One change leaves at most this many states.
constexpr int kMostExits = 8;

bool ContainsName(const std::vector<std::string>& names, const std::string& name) {
  return std::ranges::any_of(names, [&](const std::string& entry) { return entry == name || entry == "*"; });
}

// The robots' AI relies on entering exactly these states.
bool IsBeyondRedirection(const std::string& name) {
  return name == "RobotBorn" || name == "RobotIdleA" || name == "RobotIdleB";
}

}  // namespace

void AIBehaviors::Describe(engine::TypeBuilder<AIBehaviors>& type) {
  using Self = AIBehaviors;
  engine::AddTypes<TransitionRule, PlayerTraits>();
  type.Base<AIComponent>();
  type.Fields<&Self::initialState, &Self::states, &Self::triggers, &Self::statesGameObject,
              &Self::userVariables, &Self::animationCallbackComponent>()
      .InertFields<&Self::animationCallbackMethodName>();
}

void AIBehaviors::TransitionRule::Describe(engine::TypeBuilder<TransitionRule>& type) {
  type.Fields<&TransitionRule::fromStates, &TransitionRule::toStates>();
}

void AIBehaviors::OnCreated() {
  isActive_ = true;
  InitStated = false;
}

void AIBehaviors::Retire() {
  isActive_ = false;
  // A later step in this tick must not enter the initial state again.
  InitStated = true;
  // Leaving a state may enter another one.
  for (int i = 0; i < kMostExits; ++i) {
    BaseState* const leaving = currentState_.Get();
    currentState_ = nullptr;
    if (leaving && leaving->isInitialized()) leaving->EndState(*this);
  }
  currentState_ = previousState_ = nullptr;
}

void AIBehaviors::InitGlobalTriggers() {
  for (size_t i = 0; i < triggers.size(); ++i) {
    if (BaseTrigger* const trigger = triggers[i].Get()) trigger->HandleInit(*this);
  }
}

void AIBehaviors::ChangeInitState(bool enters) {
  if (InitStated) return;
  for (size_t i = 0; i < states.size(); ++i) {
    if (states[i]) states[i]->SetNumber(static_cast<int32_t>(i) + 1);
  }
  const auto* const player = GetComponent<PlayerTraits>();
  if (enters && initialState && (!player || !player->IsRobot())) {
    ChangeActiveState(initialState.Get(), nullptr);
  } else {
    InitGlobalTriggers();
  }
  InitStated = true;
}

void AIBehaviors::OnFixedUpdate() {
  ChangeInitState();
  if (!isActive_) return;
  TestGlobalTriggers();
  BaseState* const state = currentState_.Get();
  if (!state || !state->HandleReason(*this)) return;
  if (BaseState* const now = currentState_.Get()) now->Action(*this);
}

void AIBehaviors::TestGlobalTriggers() {
  // A trigger may return the object to its pool, which clears `isActive_`.
  for (size_t i = 0; i < triggers.size() && isActive_; ++i) {
    BaseTrigger* const trigger = triggers[i].Get();
    if (!trigger) continue;
    // Some triggers pass only once, so they wait until `transitionRules` allow their state.
    const BaseState* const next = trigger->transitionState.Get();
    if (next && !CheckTransitionRules(currentState_.Get(), next)) continue;
    if (trigger->CheckEvaluate(*this)) trigger->ChangeToTransitionState(*this);
  }
}

BaseState* AIBehaviors::GetStateByName(std::string_view name) const {
  for (const auto& state : states) {
    if (state && state->name == name) return state.Get();
  }
  return nullptr;
}

BaseState* AIBehaviors::FindNamesake(BaseState* state) const {
  BaseState* const own = state && !state->name.empty() ? GetStateByName(state->name) : nullptr;
  return own ? own : state;
}

BaseState* AIBehaviors::GetStateByIndex(size_t index) const {
  return index < states.size() ? states[index].Get() : nullptr;
}

void AIBehaviors::ChangeActiveStateByName(std::string_view name, const InitParam* param) {
  BaseState* const state = GetStateByName(name);
  if (!state) {
    engine::Log::Error("Cannot find state [{0}] on game object [{1}]", name, GetSceneObject().GetName());
    return;
  }
  ChangeActiveState(state, param);
}

void AIBehaviors::ChangeActiveState(BaseState* newState, const InitParam* param) {
  ++changeCount_;
  if (!CheckTransitionRules(currentState_.Get(), newState)) return;
  if (!newState || !newState->CanSwitchToState()) return;
  newState = Redirect(*newState);
  if (!newState) return;

  InitGlobalTriggers();
  // Leaving or entering a state may return the object to its pool, which clears the current state.
  const uint32_t life = GetSceneObject().GetLife();
  const auto goesOn = [&] { return IsAlive() && GetSceneObject().GetLife() == life; };
  if (!LeaveFor(*newState) || !goesOn()) return;
  const engine::Ref<BaseState> previous = previousState_;
  currentState_ = newState;
  if (!currentState_) return;
  newState->InitState(*this, param);
  if (goesOn()) onStateChanged(newState, previous.Get());
}

bool AIBehaviors::CheckTransitionRules(const BaseState* from, const BaseState* to) const {
  if (transitionRules.empty()) return true;
  return to && std::ranges::any_of(transitionRules, [&](const TransitionRule& rule) {
           return !from ||
                  (ContainsName(rule.fromStates, from->name) && ContainsName(rule.toStates, to->name));
         });
}

BaseState* AIBehaviors::Redirect(BaseState& newState) {
  if (!stateChangeHandler || IsBeyondRedirection(newState.name)) return &newState;
  // Copied: the handler may replace itself while it runs.
  const StateChangeHandler handler = stateChangeHandler;
  return handler(currentState_.Get(), newState).value_or(&newState);
}

// Leaving a state may enter another one, which has to be left too. If that one is final, or `transitionRules`
// forbid to leave it for `newState`, the change is cancelled: a character that dies while leaving an attack
// stays dead.
bool AIBehaviors::LeaveFor(BaseState& newState) {
  for (int i = 0; i < kMostExits; ++i) {
    BaseState* const leaving = currentState_.Get();
    const bool isEntered = leaving && leaving->isInitialized();
    if (i > 0 && isEntered && (leaving->IsFinal() || !CheckTransitionRules(leaving, &newState))) return false;
    previousState_ = currentState_;
    if (!isEntered) return true;
    leaving->BeforeSwitchState(*this, newState);
    if (leaving->isInitialized()) leaving->EndState(*this);
  }
  return true;
}

void AIBehaviors::PlayAnimation(const AIAnimationState* animation) {
  if (animationCallbackComponent && animation) animationCallbackComponent->OnAnimationState(*animation);
}

void AIBehaviors::PlayAnimation(std::span<const engine::Ref<AIAnimationState>> animations) {
  if (animationCallbackComponent) animationCallbackComponent->OnAnimationState(animations);
}

void AIBehaviors::Dump(engine::JsonObject& json) {
  if (currentState_) currentState_->Dump(json);
  json.Set("AIB", engine::Json::Object({{"changeCount", changeCount_}}));
}

void AIBehaviors::DumpBuffer(std::string& text) {
  text += engine::Format("AIB:{0} ", std::exchange(changeCount_, 0));
  if (currentState_) currentState_->DumpBuffer(text);
}

}  // namespace battle
