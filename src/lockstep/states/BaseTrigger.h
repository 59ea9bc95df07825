// A condition under which a state machine changes state. Sub-triggers narrow it down: its own test must hold
// and, when there are any, one of them.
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

  // Each time its state is entered; for a global trigger each time the state changes.
  virtual void Init(AIBehaviors& /*fsm*/) {}
  // Each time its state is left.
  virtual void Uninit(AIBehaviors& /*fsm*/) {}
  virtual bool Evaluate(AIBehaviors& fsm) = 0;
  virtual bool CanInvertResult() const { return true; }
  virtual bool CheckTransitionState() const;
  virtual void ChangeToTransitionState(AIBehaviors& fsm);

  // As if newly created, for a new life of its pooled object.
  virtual void Renew() {}

  // The same for the sub-triggers below.
  void HandleInit(AIBehaviors& fsm);
  void HandleUninit(AIBehaviors& fsm);
  void HandleRenew();
  bool CheckEvaluate(AIBehaviors& fsm);

  // Numbers it and its direct sub-triggers.
  void DoInitTriggerID();
  void SetTriggerIndex(int32_t index) { triggerIndex_ = index; }

  virtual void Dump(engine::JsonObject& json);
  virtual void DumpBuffer(std::string& text) const;

  void OnCreated() override;

 private:
  bool CheckSubTriggers(AIBehaviors& fsm);

  // For dumps: numbers in this process, place among its siblings, and that place once it has passed.
  static inline int32_t autoTriggerID = 0;
  int32_t triggerID_ = 0;
  int32_t triggerIndex_ = 0;
  int32_t trueIndex_ = 0;
};

// Adds what the triggers dump as a list of that name, unless it is empty.
void DumpAll(std::span<const engine::Ref<BaseTrigger>> triggers, std::string_view key,
             engine::JsonObject& json);

}  // namespace battle
