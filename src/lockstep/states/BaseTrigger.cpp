/*
 * Decides whether a trigger passes and carries out the change of state that follows.
 * `CheckEvaluate` descends through the tree of sub-triggers and records which one let its parent
 * pass; `Take` then changes the state and, only if that succeeds, follows the recorded path down
 * so that the triggers on it can spend what they need. Testing and taking are separate steps, so
 * `CheckEvaluate` must have returned true before `Take` is called.
 */
#include "lockstep/states/BaseTrigger.h"

#include "lockstep/states/AIBehaviors.h"

// Loops in this file go by index, as every virtual call may replace the list.
namespace battle {

using engine::Json;

void BaseTrigger::Describe(engine::TypeBuilder<BaseTrigger>& type) {
  using Self = BaseTrigger;
  type.Base<AIComponent>();
  type.Fields<&Self::transitionState, &Self::subTriggers, &Self::invertResult>();
}

void BaseTrigger::OnCreated() {
  for (const auto& trigger : subTriggers) {
    if (trigger) trigger->parentTrigger = this;
  }
}

bool BaseTrigger::CheckTransitionState() const {
  return !transitionState || transitionState->Available();
}

// Without a transition state this succeeds and leaves the state machine alone, so `OnTaken` still
// runs for such a trigger. Otherwise the state is asked first, and a refusal from it or from the
// state machine makes `Take` skip `HandleTaken`.
bool BaseTrigger::ChangeToTransitionState(AIBehaviors& fsm) {
  return !transitionState ||
         (transitionState->CanSwitchToState() && fsm.ChangeActiveState(transitionState.Get(), nullptr));
}

void BaseTrigger::Take(AIBehaviors& fsm) {
  if (ChangeToTransitionState(fsm)) HandleTaken();
}

void BaseTrigger::HandleTaken() {
  // An inverted trigger passes because its condition doesn't hold, so it spends nothing.
  if (!CanInvertResult() || !invertResult) OnTaken();
  // The list may have become shorter since the test, so the index is checked again. For an empty
  // list the comparison 0 < 0 fails and the descent ends here.
  BaseTrigger* const passed =
      passedSubTrigger_ < subTriggers.size() ? subTriggers[passedSubTrigger_].Get() : nullptr;
  if (passed) passed->HandleTaken();
}

void BaseTrigger::HandleInit(AIBehaviors& fsm) {
  Init(fsm);
  for (size_t i = 0; i < subTriggers.size(); ++i) {
    BaseTrigger* const trigger = subTriggers[i].Get();
    if (!trigger) continue;
    // Positions count from 1, because 0 in `trueIndex_` means that the trigger hasn't passed.
    trigger->triggerIndex_ = static_cast<int32_t>(i) + 1;
    trigger->HandleInit(fsm);
  }
}

void BaseTrigger::HandleUninit(AIBehaviors& fsm) {
  Uninit(fsm);
  for (size_t i = 0; i < subTriggers.size(); ++i) {
    if (BaseTrigger* const trigger = subTriggers[i].Get()) trigger->HandleUninit(fsm);
  }
}

bool BaseTrigger::CheckEvaluate(AIBehaviors& fsm) {
  if (!CheckTransitionState()) return false;
  const bool invert = CanInvertResult() && invertResult;
  // Equality with `invert` means failure: an inverted trigger whose condition holds gives true ==
  // true and is rejected, while one whose condition doesn't hold goes on to its sub-triggers.
  if (!IsEnabled() || Evaluate(fsm) == invert) return false;
  if (!subTriggers.empty() && !OnSubTriggersTested(CheckSubTriggers(fsm))) return false;
  trueIndex_ = triggerIndex_;
  return true;
}

// The first sub-trigger that passes wins and later ones aren't evaluated. If entry 0 is null and
// entry 1 passes, `passedSubTrigger_` becomes 1 and entry 2 is never asked.
bool BaseTrigger::CheckSubTriggers(AIBehaviors& fsm) {
  for (size_t i = 0; i < subTriggers.size(); ++i) {
    BaseTrigger* const trigger = subTriggers[i].Get();
    if (!trigger || !trigger->CheckEvaluate(fsm)) continue;
    passedSubTrigger_ = i;
    return true;
  }
  return false;
}

void BaseTrigger::DoInitTriggerID() {
  triggerID_ = ++autoTriggerID;
  for (const auto& trigger : subTriggers) {
    if (trigger) trigger->triggerID_ = ++autoTriggerID;
  }
}

void BaseTrigger::Dump(engine::JsonObject& json) {
  json.Set("type", GetType().GetName());
  json.Set("index", triggerIndex_);
  json.Set("triggerID", triggerID_);
  // Reading also resets the value, so a second dump shows 0 unless the trigger has passed again in
  // between.
  json.Set("trueIndex", std::exchange(trueIndex_, 0));
  DumpAll(subTriggers, "subTriggers", json);
}

void DumpAll(std::span<const engine::Ref<BaseTrigger>> triggers, std::string_view key,
             engine::JsonObject& json) {
  const Json dumps = Json::Array();
  for (const auto& trigger : triggers) {
    if (!trigger) continue;
    const Json dump = Json::Object();
    trigger->Dump(dump.Members());
    if (dump.Members().Size() > 0) dumps.Elements().Add(dump);
  }
  if (dumps.Elements().Size() > 0) json.Set(key, dumps);
}

void BaseTrigger::DumpBuffer(std::string& text) const {
  text += engine::Format("{0}:{1} ", GetType().GetName(), GetSceneObject().GetName());
  for (const auto& trigger : subTriggers) {
    if (trigger) trigger->DumpBuffer(text);
  }
}

}  // namespace battle
