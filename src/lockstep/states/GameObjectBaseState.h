// The base of every concrete state. Each tick it decides whether it goes on, works, and closes the tick; once
// it stops it is finished, tells so and idles until a trigger leads on.
#pragma once

#include "engine/base/Delegate.h"
#include "lockstep/states/BaseState.h"

namespace battle {

class GameObjectBaseState : public BaseState {
 public:
  static void Describe(engine::TypeBuilder<GameObjectBaseState>& type);

  bool isFinished = false;
  LFloat stateTime;  // since the entry
  engine::Event<> onStateFinished;

  // Derived states call the base first.
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool Reason(AIBehaviors&) override { return true; }
  void Action(AIBehaviors& fsm) final;
  void StateEnded(AIBehaviors&) override {}

  // False finishes the state; the tick's work is left out then.
  virtual bool PreAction(AIBehaviors& fsm);
  virtual void DoAction(AIBehaviors&) {}
  virtual void PostAction(AIBehaviors&) {}
  virtual void OnStateFinished(AIBehaviors& fsm);
  virtual void Pause() {}
  virtual void Resume() {}

  void Dump(engine::JsonObject& json) override;

 protected:
  // What a step does may end its state or enter it anew. The rest of the step must then be left out: nobody
  // would end what it begins.
  bool IsStepOver() const { return stepCourse_ != GetCourse() || !IsAlive(); }

 private:
  void Step(AIBehaviors& fsm);

  uint32_t stepCourse_ = 0;  // in which the running step began
};

}  // namespace battle
