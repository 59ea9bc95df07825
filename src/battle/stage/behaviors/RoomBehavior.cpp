#include "battle/stage/behaviors/RoomBehavior.h"

#include "battle/room/Room.h"
#include "core/FixedPointFields.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void RoomBehaviorCondition::Describe(engine::TypeBuilder<RoomBehaviorCondition>& type) {
  type.Base<Component>();
}

// ---- Begin and end

void RoomBehavior::OnCreated() {
  for (RoomBehaviorCondition* const condition : GetSceneObject().GetComponents<RoomBehaviorCondition>()) {
    conditions_.emplace_back(condition);
  }
}

bool RoomBehavior::Begin() {
  if (isRunning_) return false;
  isRunning_ = true;
  isActivated_ = startActivateInternal_ = false;
  ++generation_;
  return true;
}

bool RoomBehavior::End() {
  if (!isRunning_) return false;
  // Reset the state first: what follows may begin this node again.
  const bool wasActivated = std::exchange(isActivated_, false);
  isRunning_ = startActivateInternal_ = false;
  // An exception on one device must not skip the actions below, which have to run on all clients.
  if (wasActivated) GuardStep(*this, [&] { OnFinishedInternal(); });
  hasActed_ = false;
  DoActions(actionsOnFinished);
  for (const auto& condition : conditions_) {
    if (condition) condition->Clear();
  }
  return true;
}

// ---- Each tick

void RoomBehavior::OnFixedUpdate() {
  if (isRunning_ && !isActivated_ && CanCheckConditions()) {
    if (CheckConditions()) {
      isActivated_ = true;
      SetActivatedInternal();
    } else if (checkOnce) {
      End();
    }
  }
  if (!startActivateInternal_ || !isRunning_ || !isActivated_) return;
  remainDelayTime_ += kTick;
  if (remainDelayTime_ < activeDelay) return;
  startActivateInternal_ = false;
  remainDelayTime_ = LFloat::zero;
  Activate();
}

// A disabled node may be begun or begin again, but then waits.
bool RoomBehavior::CanCheckConditions() const {
  return !conditions_.empty() && Room::current && IsEnabledInMatch(*this) &&
         std::ranges::all_of(conditions_, [](const auto& one) { return !one || one->CanEvaluate(); });
}

// Evaluates no more conditions than needed for the result, as `Evaluate` changes the state of some.
bool RoomBehavior::CheckConditions() const {
  const auto holds = [](const auto& condition) { return condition && condition->Evaluate(); };
  return conditionCheckType == ConditionCheckType::All ? std::ranges::all_of(conditions_, holds)
                                                       : std::ranges::any_of(conditions_, holds);
}

void RoomBehavior::SetActivated(bool activated) {
  if (!isRunning_) return OnActionBetweenRuns(activated);
  if (isActivated_ == activated) return;
  if (!activated) {
    End();
    return;
  }
  isActivated_ = true;
  SetActivatedInternal();
}

void RoomBehavior::SetActivatedInternal() {
  const int32_t run = generation_;
  GuardStep(*this, [&] { OnTriggeredInternal(); });
  if (run != generation_ || !isActivated_) return;
  if (activeDelay <= LFloat::zero) return Activate();
  startActivateInternal_ = true;
  remainDelayTime_ = LFloat::zero;
}

void RoomBehavior::Activate() {
  hasActed_ = true;
  for (const auto& condition : conditions_) {
    if (condition) condition->OnActed();
  }
  GuardStep(*this, [&] { OnActivatedInternal(); });
  DoActions(actionsOnActivated);
}

void RoomBehavior::DoActions(const std::vector<Action>& actions) {
  for (const Action& action : actions) {
    for (const auto& target : action.behavoirs) {
      if (target) target->SetActivated(action.type == Action::Type::Activate);
    }
  }
}

// ---- From outside the tick

std::function<void()> RoomBehavior::MakeEndCallback() {
  return [self = engine::Ref<RoomBehavior>(this), run = generation_] {
    if (self && Room::current) Room::current->TellShown(*self, run);
  };
}

bool RoomBehavior::OnShown(int32_t run) {
  return run == generation_ && hasActed_ && IsShow() && End();
}

// ---- Repetition

bool RoomBehaviorRepeatable::Begin() {
  if (!RoomBehavior::Begin()) return false;
  ++executedTimes_;
  return true;
}

bool RoomBehaviorRepeatable::End() {
  if (!RoomBehavior::End()) return false;
  if (CanBeginAgain()) {
    isRestarting_ = true;
    cdRemainTime_ = executionCooldown;
  }
  return true;
}

void RoomBehaviorRepeatable::OnFixedUpdate() {
  RoomBehavior::OnFixedUpdate();
  if (!isRestarting_) return;
  cdRemainTime_ -= kTick;
  if (cdRemainTime_ > LFloat::zero) return;
  isRestarting_ = false;
  Begin();
  if (std::exchange(activatesNextRun_, false)) SetActivated(true);
}

// Keeps an activation for the next run: nodes in a ring activate each other before they have begun again.
// With a cooldown the activation is lost, as the cooldown is meant to keep the node from acting.
void RoomBehaviorRepeatable::OnActionBetweenRuns(bool activates) {
  activatesNextRun_ = activates && CanBeginAgain() && executionCooldown <= LFloat::zero;
}

// ---- Description

void RoomBehavior::Action::Describe(engine::TypeBuilder<Action>& type) {
  type.Fields<&Action::type, &Action::behavoirs>();
}

void RoomBehavior::Describe(engine::TypeBuilder<RoomBehavior>& type) {
  using Self = RoomBehavior;
  type.Base<RoomNode>()
      .Fields<&Self::conditionCheckType, &Self::activeDelay, &Self::actionsOnActivated,
              &Self::actionsOnFinished, &Self::checkOnce>();
}

void RoomBehaviorRepeatable::Describe(engine::TypeBuilder<RoomBehaviorRepeatable>& type) {
  using Self = RoomBehaviorRepeatable;
  type.Base<RoomBehavior>();
  type.Fields<&Self::maxExecutionTimes, &Self::executionCooldown>();
}

}  // namespace battle
