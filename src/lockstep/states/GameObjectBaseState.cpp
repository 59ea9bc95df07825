/*
 * Runs a state's hooks once per tick and watches whether one of them leaves or re-enters the
 * state. Init has to run at every entry, as it clears the finished flag that makes Action return
 * early.
 */
#include "lockstep/states/GameObjectBaseState.h"

#include "lockstep/loop/Tick.h"

namespace battle {

void GameObjectBaseState::Describe(engine::TypeBuilder<GameObjectBaseState>& type) {
  type.Base<BaseState>();
}

void GameObjectBaseState::Init(AIBehaviors&, const InitParam* param) {
  if (param) initParam.CopyFrom(param);
  isFinished = false;
  stateTime = LFloat::zero;
  NextCourse();
}

void GameObjectBaseState::Action(AIBehaviors& fsm) {
  if (isFinished) return;
  // A hook may enter this state again and run Action within this call. Restoring the outer value
  // lets the outer step still notice that its own course is over.
  const uint32_t outer = std::exchange(stepCourse_, GetCourse());
  Step(fsm);
  stepCourse_ = outer;
}

void GameObjectBaseState::Step(AIBehaviors& fsm) {
  const bool goesOn = PreAction(fsm);
  if (IsStepOver()) return;
  if (goesOn) {
    DoAction(fsm);
    if (!IsStepOver()) PostAction(fsm);
  } else {
    // Set before the event: if a handler enters the state again, Init clears the flag and it stays
    // cleared.
    isFinished = true;
    OnStateFinished(fsm);
  }
}

bool GameObjectBaseState::PreAction(AIBehaviors&) {
  stateTime += kTick;
  return true;
}

void GameObjectBaseState::OnStateFinished(AIBehaviors&) {
  onStateFinished();
}

void GameObjectBaseState::Dump(engine::JsonObject& json) {
  BaseState::Dump(json);
  json.Set("stateTime", stateTime.RawValue());
  json.Set("isFinished", isFinished);
}

}  // namespace battle
