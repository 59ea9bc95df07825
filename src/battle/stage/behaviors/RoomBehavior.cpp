#include "battle/stage/behaviors/RoomBehavior.h"

#include "battle/room/Room.h"
#include "core/FixedPointFields.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/loop/Tick.h"

namespace battle {

// ---- Life

void RoomBehavior::OnCreated() {
  for (RoomBehaviorCondition* const condition : GetSceneObject().GetComponents<RoomBehaviorCondition>()) {
    conditions.emplace_back(condition);
  }
}

void RoomBehavior::OnEnabled() {
  if (isRunning && !isActivated && !conditions.empty()) startActivate = true;
}

void RoomBehavior::OnDisabled() {
  if (isRunning && !isActivated) startActivate = false;
}

void RoomBehavior::BeginRaw() {
  Begin();
  OnFixedUpdate();
}

bool RoomBehavior::Begin() {
  if (isRunning) return false;
  isRunning = true;
  isActivated = startActivateInternal = false;
  startActivate = !conditions.empty();
  ++run_;
  return true;
}

bool RoomBehavior::End() {
  if (!isRunning) return false;
  // First of all: what follows may lead back here.
  const bool wasActivated = std::exchange(isActivated, false);
  isRunning = startActivate = startActivateInternal = false;
  // What a node shows may fail on one device alone; what follows from it must happen on all.
  if (wasActivated) GuardStep(*this, [&] { OnFinishedInternal(); });
  hasActed_ = false;
  DoActions(actionsOnFinished);
  for (const auto& condition : conditions) {
    if (condition) condition->Clear();
  }
  return true;
}

// ---- Each tick

void RoomBehavior::OnFixedUpdate() {
  if (isRunning && !isActivated && startActivate && CanCheckConditions()) {
    if (CheckConditions()) {
      isActivated = true;
      SetActivatedInternal();
    } else if (checkOnce) {
      End();
    }
  }
  if (!startActivateInternal || !isRunning || !isActivated) return;
  remainDelayTime += kTick;
  if (remainDelayTime < activeDelay) return;
  startActivateInternal = false;
  remainDelayTime = LFloat::zero;
  Activate();
}

bool RoomBehavior::CanCheckConditions() const {
  return std::ranges::all_of(conditions, [](const auto& one) { return !one || one->CanEvaluate(); });
}

// Later ones are not asked once it is decided; some change when they are.
bool RoomBehavior::CheckConditions() const {
  const auto holds = [](const auto& condition) { return condition && condition->Evaluate(); };
  return conditionCheckType == ConditionCheckType::All ? std::ranges::all_of(conditions, holds)
                                                       : std::ranges::any_of(conditions, holds);
}

void RoomBehavior::SetActivated(bool activated) {
  if (!isRunning || isActivated == activated) return;
  if (!activated) {
    End();
    return;
  }
  isActivated = true;
  SetActivatedInternal();
}

void RoomBehavior::SetActivatedInternal() {
  const int32_t run = run_;
  GuardStep(*this, [&] { OnTriggeredInternal(); });
  if (run != run_ || !isActivated) return;
  if (activeDelay <= LFloat::zero) return Activate();
  startActivateInternal = true;
  remainDelayTime = LFloat::zero;
}

void RoomBehavior::Activate() {
  hasActed_ = true;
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

std::function<void()> RoomBehavior::TellEnd() {
  return [self = engine::Ref<RoomBehavior>(this), run = run_] {
    if (self && Room::current) Room::current->TellShown(*self, run);
  };
}

bool RoomBehavior::OnShown(int32_t run) {
  return run == run_ && hasActed_ && IsShow() && End();
}

// ---- Again and again

bool RoomBehaviorRepeatable::Begin() {
  if (!RoomBehavior::Begin()) return false;
  ++executedTimes;
  return true;
}

bool RoomBehaviorRepeatable::End() {
  if (!RoomBehavior::End()) return false;
  if (executedTimes < maxExecutionTimes) {
    isRestarting = true;
    cdRemainTime = executionCooldown;
  }
  return true;
}

void RoomBehaviorRepeatable::OnFixedUpdate() {
  RoomBehavior::OnFixedUpdate();
  if (!isRestarting) return;
  cdRemainTime -= kTick;
  if (cdRemainTime > LFloat::zero) return;
  isRestarting = false;
  Begin();
}

// ---- Description

void DescribeType(engine::TypeBuilder<RoomBehavior::ConditionCheckType>& type) {
  using C = RoomBehavior::ConditionCheckType;
  type.Name("RoomBehavior.ConditionCheckType").Enumerator("Any", C::Any).Enumerator("All", C::All);
}

void DescribeType(engine::TypeBuilder<RoomBehavior::Action::Type>& type) {
  using T = RoomBehavior::Action::Type;
  type.Name("RoomBehavior.Action.Type").Enumerator("Activate", T::Activate);
  type.Enumerator("Deactivate", T::Deactivate);
}

void RoomBehavior::Action::Describe(engine::TypeBuilder<Action>& type) {
  type.Name("RoomBehavior.Action").Field("type", &Action::type).Field("behavoirs", &Action::behavoirs);
}

void RoomBehavior::Describe(engine::TypeBuilder<RoomBehavior>& type) {
  using Self = RoomBehavior;
  type.Name("RoomBehavior").Base<RoomNode>().Field("conditionCheckType", &Self::conditionCheckType);
  type.Field("activeDelay", &Self::activeDelay).Field("actionsOnActivated", &Self::actionsOnActivated);
  type.Field("actionsOnFinished", &Self::actionsOnFinished).Field("checkOnce", &Self::checkOnce);
}

void RoomBehaviorRepeatable::Describe(engine::TypeBuilder<RoomBehaviorRepeatable>& type) {
  using Self = RoomBehaviorRepeatable;
  type.Name("RoomBehaviorRepeatable").Base<RoomBehavior>();
  type.Field("maxExecutionTimes", &Self::maxExecutionTimes);
  type.Field("executionCooldown", &Self::executionCooldown);
}

}  // namespace battle
