// Base class of all concrete states. Each tick runs PreAction, DoAction and PostAction. When PreAction
// returns false the state is finished: it raises `onStateFinished` and idles until a trigger changes the
// state.
#pragma once

#include "engine/base/Delegate.h"
#include "lockstep/states/BaseState.h"

namespace battle {

class GameObjectBaseState : public BaseState {
 public:
  static void Describe(engine::TypeBuilder<GameObjectBaseState>& type);

  bool isFinished = false;
  LFloat stateTime;  // seconds since entry
  engine::Event<> onStateFinished;

  // Overrides call the base class first.
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool Reason(AIBehaviors&) override { return true; }
  void Action(AIBehaviors& fsm) final;
  void StateEnded(AIBehaviors&) override {}

  // Returning false finishes the state and skips DoAction.
  virtual bool PreAction(AIBehaviors& fsm);
  virtual void DoAction(AIBehaviors&) {}
  virtual void PostAction(AIBehaviors&) {}
  virtual void OnStateFinished(AIBehaviors& fsm);
  virtual void Pause() {}
  virtual void Resume() {}

  void Dump(engine::JsonObject& json) override;

 protected:
  // True when this step has ended the state or entered it again. Skip the rest of the step then: effects
  // started now would never be stopped.
  bool IsStepOver() const { return stepCourse_ != GetCourse() || !IsAlive(); }

 private:
  void Step(AIBehaviors& fsm);

  uint32_t stepCourse_ = 0;  // value of `GetCourse()` (counts entries and exits) when the running step began
};

}  // namespace battle
