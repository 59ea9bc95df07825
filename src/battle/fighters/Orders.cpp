#include "battle/fighters/Orders.h"

#include "battle/fighters/CharacterBaseState.h"
#include "engine/As.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

namespace {

bool IsHit(const BaseState* state) {
  return KindOf(state) == StateKind::GotHit || KindOf(state) == StateKind::Thrown;
}

// Some characters rest in their initial state, whatever its name.
bool IsIdle(const Character& character) {
  const BaseState* const state = character.GetCurrentState();
  return state && (KindOf(state) == StateKind::Idle || state->IsNamedIdle() ||
                   state == character.fsm()->initialState.Get());
}

}  // namespace

void Orders::Give(Order order) {
  BaseState* const state = character_.GetStateByName(order.state);
  if (!state || !character_.Lives()) return;
  const bool isStop = state->name == "Idle";
  if (isStop) Drop();
  const bool waits = character_.MustWaitFor(*state);
  const auto* const own = engine::As<CharacterBaseState>(state);
  const bool isWalk = order.done && own && own->HasGoal();
  // A gesture during a lock doesn't replace the walk that follows the lock.
  const bool isGesture = character_.IsHeldIdle() && !isWalk && !waits;
  if (!order.done && !waits) return EnterAtOnce(*state, isGesture);
  // Several scripts may await the same deed.
  if (order.done && order.state == deed_.state && IsUnderWay(deed_)) {
    order.done = [this, first = std::move(deed_.done), second = std::move(order.done)] {
      GuardStep(character_, first);
      second();
    };
  }
  Replace(isGesture);
  Task& task = isWalk ? walk_ : deed_;
  task = {std::move(order), ++count_};
  if (CanBegin(task)) Begin(task);
}

void Orders::EnterAtOnce(BaseState& state, bool isGesture) {
  const uint32_t count = count_;
  const bool isEntered = character_.fsm()->ChangeActiveState(&state, nullptr);
  // Earlier orders go on if status effects refuse the state. Scripts that hear of the new state may have
  // given the next order.
  if (isEntered && count_ == count) Replace(isGesture);
}

void Orders::Replace(bool isGesture) {
  Clear(deed_);
  if (!isGesture || !walk_.isBegun) Clear(walk_);
}

void Orders::Drop() {
  Clear(walk_);
  Clear(deed_);
}

void Orders::DropWaiting() {
  if (!IsUnderWay(walk_)) Clear(walk_);
  if (!IsUnderWay(deed_)) Clear(deed_);
}

std::function<void()> Orders::DropWalk() {
  if (!walk_.isBegun) return {};
  auto done = std::move(walk_.done);
  Clear(walk_);
  return done;
}

void Orders::TakeOver(Order walk) {
  Clear(walk_);
  if (walk.done) walk_ = {std::move(walk), ++count_, true};
}

void Orders::Step() {
  if (IsMatchOver()) return DropWaiting();
  if (deed_.number != 0) StepDeed();
  if (walk_.number != 0) StepWalk();
}

void Orders::StepDeed() {
  if (IsUnderWay(deed_)) return;
  if (deed_.isBegun) return Clear(deed_);  // something has broken it off
  if (!IsHit(character_.GetCurrentState()) && CanBegin(deed_)) Begin(deed_);
}

void Orders::StepWalk() {
  if (IsUnderWay(walk_)) return;
  const BaseState* const current = character_.GetCurrentState();
  const auto* const own = engine::As<CharacterBaseState>(current);
  if (walk_.isBegun && !IsIdle(character_)) {
    if (!own || !own->IsWalk() || character_.MustWaitFor(*own)) return;
    // A character that has meanwhile walked elsewhere doesn't return, unless it couldn't go on until now.
    if (!walk_.isHeldUp || !CanBegin(walk_)) return Clear(walk_);
  }
  if (IsHit(current)) return;
  walk_.isHeldUp = !CanBegin(walk_);
  if (!walk_.isHeldUp) Begin(walk_);
}

void Orders::Finish() {
  Task& task = IsUnderWay(deed_) ? deed_ : walk_;
  if (!IsUnderWay(task)) return;
  const auto done = std::move(task.done);
  Clear(task);
  // The state's own end follows, even if the script fails.
  GuardStep(character_, done);
}

void Orders::Repeat() {
  if (IsUnderWay(deed_)) deed_.isBegun = false;
}

bool Orders::IsUnderWay(const Task& task) const {
  const BaseState* const current = character_.GetCurrentState();
  return task.isBegun && current && current->name == task.state;
}

bool Orders::CanBegin(const Task& task) const {
  const BaseState* const state = character_.GetStateByName(task.state);
  if (!state) return !task.done;
  // Riders don't walk off their mount.
  if (character_.MustWaitFor(*state) || (&task == &walk_ && character_.IsCarried())) return false;
  return !task.done || character_.fsm()->CheckTransitionRules(character_.GetCurrentState(), state);
}

void Orders::Begin(Task& task) {
  const engine::Ref<BaseState> state = character_.GetStateByName(task.state);
  if (!task.done) {
    Clear(task);
    return character_.ChangeActiveState(state.Get());
  }
  if (task.prepare && !task.prepare(character_)) {
    const auto done = std::move(task.done);
    Clear(task);
    return GuardStep(character_, done);
  }
  const uint32_t number = task.number;
  const bool wasBegun = std::exchange(task.isBegun, true);
  const bool isEntered = character_.fsm()->ChangeActiveState(state.Get(), nullptr);
  // Scripts that hear of the new state may have given another order.
  if (task.number != number) return;
  if (!isEntered) {
    task.isBegun = wasBegun;
  } else if (!IsUnderWay(task)) {
    if (&task == &deed_) Clear(task);
  } else if (auto* const own = engine::As<GameObjectBaseState>(state.Get()); own && !task.prepare) {
    engine::Subscribe(own->onStateFinished, {&character_, &Character::FinishOrder});
  }
}

void Orders::Clear(Task& task) {
  if (task.number == 0) return;
  auto* const state = engine::As<GameObjectBaseState>(character_.GetStateByName(task.state));
  if (state) state->onStateFinished.Remove({&character_, &Character::FinishOrder});
  task = {};
}

}  // namespace battle
