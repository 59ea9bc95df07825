#include "lockstep/states/AIBehaviors.h"

#include <algorithm>

#include "core/UtilExRandom.h"
#include "engine/base/Log.h"
#include "engine/base/Scoped.h"
#include "lockstep/loop/BesideMatch.h"
#include "lockstep/states/PlayerTraits.h"

// Loops in this file go by index, as every virtual call may replace the list.
namespace battle {
namespace {

// Leaving a state may enter another one, which must be left too. One change leaves at most this many states.
constexpr int kMostExits = 8;

// Random numbers drawn while this object exists don't count for the battle.
struct OwnDraws {
  engine::Scoped<uint64_t> seed{UtilEx::intSeed, UtilEx::intSeed};
  engine::Scoped<int32_t> calls{UtilEx::rndCalls, UtilEx::rndCalls};
};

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
  isOnlyShown_ = core::OnlyShown::Covers(*this);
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
  const engine::Scoped mark(stepped_, static_cast<const BaseState*>(currentState_.Get()));
  if (!currentState_ || !currentState_->HandleReason(*this)) return;
  // The reason may have changed the state.
  stepped_ = currentState_.Get();
  if (currentState_) currentState_->Action(*this);
}

void AIBehaviors::TestGlobalTriggers() {
  // Fighters still finish the tick in which the match ends. The dead may pose from then on, but a trigger
  // must not bring them back. Avatars on the page with the result go on.
  if (IsMatchOver() && !isOnlyShown_) return;
  // A trigger may return the object to its pool, which clears `isActive_`.
  for (size_t i = 0; i < triggers.size() && isActive_; ++i) {
    BaseTrigger* const trigger = triggers[i].Get();
    if (trigger && IsOpen(*trigger) && trigger->CheckEvaluate(*this)) trigger->Take(*this);
  }
}

bool AIBehaviors::IsOpen(const BaseTrigger& trigger) const {
  return !trigger.transitionState || IsAllowed(currentState_.Get(), trigger.transitionState.Get());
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

bool AIBehaviors::ChangeActiveStateByName(std::string_view name, const InitParam* param) {
  BaseState* const state = GetStateByName(name);
  if (state) return ChangeActiveState(state, param);
  engine::Log::Error("Cannot find state [{0}] on game object [{1}]", name, GetSceneObject().GetName());
  return false;
}

bool AIBehaviors::ChangeActiveState(BaseState* wanted, const InitParam* param) {
  ++changeCount_;
  // Triggers and states draw random numbers. Other clients don't draw them for an avatar on this one's page.
  std::optional<OwnDraws> draws;
  if (isOnlyShown_ && IsBesideMatch(*this)) draws.emplace();
  if (!IsAllowed(currentState_.Get(), wanted) || !wanted || !wanted->CanSwitchToState()) return false;
  BaseState* const newState = Redirect(*wanted);
  if (!newState) return false;

  InitGlobalTriggers();
  // Leaving or entering a state may return the object to its pool, which clears the current state.
  const uint32_t life = GetSceneObject().GetLife();
  const auto goesOn = [&] { return IsAlive() && GetSceneObject().GetLife() == life; };
  if (!LeaveFor(*newState) || !goesOn()) return false;
  const engine::Ref<BaseState> previous = previousState_;
  currentState_ = newState;
  if (!currentState_) return false;
  newState->InitState(*this, param);
  if (goesOn()) onStateChanged(newState, previous.Get());
  return goesOn() && (newState == wanted || wanted->IsNamedIdle());
}

bool AIBehaviors::IsAllowed(const BaseState* from, const BaseState* to) const {
  // The dead may enter another final state, but not the one they come from: a global trigger on their HP
  // holds for good, and would lead them to and fro.
  const bool isReturn = from && from->IsFinal() && (to == from || to == previousState_.Get());
  if (from && to && to->IsFinal() && !isReturn && IsDead()) return true;
  return !(from && KeepsTheDead(*from)) && CheckTransitionRules(from, to);
}

// Whether `state` keeps its dead character. The dead leave a final state only by its own triggers or end, for
// another final state, after a revival, or to pose when the match is over.
bool AIBehaviors::KeepsTheDead(const BaseState& state) const {
  return state.IsFinal() && IsDead() && &state != stepped_ && !IsMatchOver();
}

bool AIBehaviors::CheckTransitionRules(const BaseState* from, const BaseState* to) const {
  if (transitionRules.empty()) return true;
  if (!to) return false;
  const auto allows = [&](const TransitionRule& rule) {
    return !from || (ContainsName(rule.fromStates, from->name) && ContainsName(rule.toStates, to->name));
  };
  return std::ranges::all_of(transitionRules, [&](const TransitionRule& of) {
    return std::ranges::any_of(transitionRules, [&](const TransitionRule& rule) {
      return rule.effect == of.effect && allows(rule);
    });
  });
}

BaseState* AIBehaviors::Redirect(BaseState& newState) {
  if (!stateChangeHandler || IsBeyondRedirection(newState.name)) return &newState;
  // Copied: the handler may replace itself while it runs.
  const StateChangeHandler handler = stateChangeHandler;
  return handler(currentState_.Get(), newState).value_or(&newState);
}

// Leaving a state may enter another one, which has to be left too. If that one keeps a character that has
// just died, or can't be left for `newState`, the change is cancelled.
bool AIBehaviors::LeaveFor(BaseState& newState) {
  for (int i = 0; i < kMostExits; ++i) {
    BaseState* const leaving = currentState_.Get();
    const bool isEntered = leaving && leaving->isInitialized();
    if (i > 0 && isEntered && (KeepsTheDead(*leaving) || !IsAllowed(leaving, &newState))) return false;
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
