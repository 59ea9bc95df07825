// A condition under which a state machine changes state. With sub-triggers, at least one of them must hold
// too.
#pragma once

#include "engine/base/Json.h"
#include "lockstep/states/AIComponent.h"

namespace battle {

class AIBehaviors;
class BaseState;

class BaseTrigger : public AIComponent {
 public:
  static void Describe(engine::TypeBuilder<BaseTrigger>& type);

  engine::Ref<BaseState> transitionState;
  engine::Ref<BaseTrigger> parentTrigger;
  std::vector<engine::Ref<BaseTrigger>> subTriggers;
  bool invertResult = false;

  // Called when the trigger's state is entered; for a global trigger, at each change of state.
  virtual void Init(AIBehaviors& /*fsm*/) {}
  // Called when the trigger's state is left.
  virtual void Uninit(AIBehaviors& /*fsm*/) {}
  virtual bool Evaluate(AIBehaviors& fsm) = 0;
  // Called for a trigger with sub-triggers when `Evaluate` holds: `passed` tells whether one of them does,
  // too. Returns whether the trigger passes.
  virtual bool OnSubTriggersTested(bool passed) { return passed; }
  virtual bool CanInvertResult() const { return true; }
  virtual bool CheckTransitionState() const;
  // Called when the trigger has passed. True if its state was entered, or if it has none.
  virtual bool ChangeToTransitionState(AIBehaviors& fsm);
  // Called after such a change. Triggers that pass only once or spend something do so here, not in
  // `Evaluate`: a sub-trigger may still fail, and the change may be refused.
  virtual void OnTaken() {}

  // Call the functions above for this trigger and all sub-triggers.
  void HandleInit(AIBehaviors& fsm);
  void HandleUninit(AIBehaviors& fsm);
  bool CheckEvaluate(AIBehaviors& fsm);
  // Changes the state after `CheckEvaluate` has returned true.
  void Take(AIBehaviors& fsm);

  // Gives this trigger and its direct sub-triggers numbers for dumps.
  void DoInitTriggerID();
  void SetTriggerIndex(int32_t index) { triggerIndex_ = index; }

  virtual void Dump(engine::JsonObject& json);
  virtual void DumpBuffer(std::string& text) const;

  void OnCreated() override;

 private:
  bool CheckSubTriggers(AIBehaviors& fsm);
  void HandleTaken();

  // Numbers for dumps: the trigger's number in this process, its position among its siblings, and that
  // position again if it has passed since the last dump.
  static inline int32_t autoTriggerID = 0;
  int32_t triggerID_ = 0;
  int32_t triggerIndex_ = 0;
  int32_t trueIndex_ = 0;
  size_t passedSubTrigger_ = 0;  // index of the sub-trigger that has let this trigger pass
};

// Adds the triggers' dumps as the list `key`, unless there are none.
void DumpAll(std::span<const engine::Ref<BaseTrigger>> triggers, std::string_view key,
             engine::JsonObject& json);

}  // namespace battle
