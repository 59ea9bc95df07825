/*
 * Runs the common part of a state's life: entry, triggers, variables and exit. `InitState`
 * prepares the triggers before `Init`, then changes the variables and plays the animation. In each
 * step `HandleReason` tests the triggers in list order and asks `Reason` only if none of them has
 * changed the state. `EndState` marks the state as left before it runs any callback, since
 * callbacks may change the state again.
 */
#include "lockstep/states/BaseState.h"

#include "core/FixedPointFields.h"
#include "engine/base/Log.h"
#include "lockstep/states/AIBehaviors.h"

// Loops in this file go by index, as every virtual call may replace the list.
namespace battle {

void BaseState::Describe(engine::TypeBuilder<BaseState>& type) {
  using Self = BaseState;
  engine::Registry::Add<Variable>();
  type.Base<AIComponent>();
  type.Fields<&Self::name, &Self::triggers, &Self::movementSpeed, &Self::rotationSpeed,
              &Self::animationStates, &Self::variables>();
  type.Properties<&Self::name>();
}

void BaseState::Variable::Describe(engine::TypeBuilder<Variable>& type) {
  using Self = Variable;
  engine::Registry::Add<ChangeVariableMode>();
  type.Fields<&Self::changeVariableMode, &Self::selectedIndex, &Self::changingValue>();
}

void BaseState::InitState(AIBehaviors& fsm, const InitParam* param) {
  initParam.ClearFlags();
  for (size_t i = 0; i < triggers.size(); ++i) {
    BaseTrigger* const trigger = triggers[i].Get();
    if (!trigger) {
      engine::Log::Error("Null subTrigger in state: " + GetDisplayName());
      continue;
    }
    trigger->HandleInit(fsm);
    // Counts from 1 by position in the list, so a null entry leaves a gap: after a null in second
    // place, the next trigger is still 3.
    trigger->SetTriggerIndex(static_cast<int32_t>(i) + 1);
  }
  Init(fsm, param);
  ChangeVars(fsm);
  if (playAnimation()) PlayRandomAnimation(fsm);
  // `Init` may have changed to another state already.
  isInitialized_ = fsm.GetCurrentState() == this;
}

void BaseState::EndState(AIBehaviors& fsm) {
  // Cleared first: a change of state from inside `StateEnded` must not call it again.
  isInitialized_ = false;
  // Code that kept an earlier `GetCourse` can tell from here on that its entry is over, even if
  // the state is entered again.
  NextCourse();
  for (size_t i = 0; i < triggers.size(); ++i) {
    if (BaseTrigger* const trigger = triggers[i].Get()) trigger->HandleUninit(fsm);
  }
  StateEnded(fsm);
}

bool BaseState::HandleReason(AIBehaviors& fsm) {
  // Once a trigger has passed, `Reason` isn't called and the result is false, so the action of a
  // state that may have been left doesn't run.
  return (disableTriggers() || !CheckTriggers(fsm)) && Reason(fsm);
}

bool BaseState::CheckTriggers(AIBehaviors& fsm) {
  for (size_t i = 0; i < triggers.size(); ++i) {
    BaseTrigger* const trigger = triggers[i].Get();
    if (!trigger || !fsm.IsOpen(*trigger)) continue;
    const bool passes = trigger->CheckEvaluate(fsm);
    if (passes) trigger->Take(fsm);
    // A trigger may have changed the state itself, even if it returned false.
    if (passes || fsm.GetCurrentState() != this) return true;
  }
  return false;
}

void BaseState::PlayRandomAnimation(AIBehaviors& fsm) {
  if (!animationStates.empty()) fsm.PlayAnimation(animationStates.front().Get());
}

void BaseState::ChangeVars(AIBehaviors& fsm) {
  for (const Variable& change : variables) {
    // The cast turns a negative index into a huge one, so the single comparison below rejects both
    // kinds of bad index.
    const auto index = static_cast<size_t>(change.selectedIndex);
    if (index >= fsm.userVariables.size()) {
      engine::Log::Error("State [{0}] changes variable {1}, which its machine does not have", name,
                         change.selectedIndex);
      continue;
    }
    AiBehaviorVariable& variable = fsm.userVariables[index];
    using Mode = Variable::ChangeVariableMode;
    if (change.changeVariableMode == Mode::IncreaseBy) {
      // Text that isn't a number counts as 0, so a boolean "false" increased by 1 becomes the
      // number 1.
      variable.SetFloatValue(variable.GetFloatValue() + change.changingValue);
    } else if (change.changeVariableMode == Mode::DecreaseBy) {
      variable.SetFloatValue(variable.GetFloatValue() - change.changingValue);
    } else if (variable.IsBoolean()) {
      // Only exactly 1 means true; 2 or 0.5 give "False".
      variable.value = change.changingValue == 1 ? "True" : "False";
    } else {
      variable.SetFloatValue(change.changingValue);
    }
  }
}

void BaseState::SetNumber(int32_t index) {
  stateIndex_ = index;
  // The counter is shared by all machines, and numbering a state again gives it a new ID while its
  // index may stay the same.
  stateID_ = ++autoStateID;
  for (const auto& trigger : triggers) {
    if (trigger) trigger->DoInitTriggerID();
  }
}

void BaseState::Dump(engine::JsonObject& json) {
  json.Set("state", engine::Format("{0}({1})", GetType().GetShortName(), name));
  json.Set("stateID", stateID_);
  json.Set("index", stateIndex_);
  DumpAll(triggers, "triggers", json);
}

void BaseState::DumpBuffer(std::string& text) const {
  text += engine::Format("{0}:{1} ", GetType().GetShortName(), name);
  for (const auto& trigger : triggers) {
    if (trigger) trigger->DumpBuffer(text);
  }
}

}  // namespace battle
