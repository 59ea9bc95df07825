/*
 * Runs one status effect from Setup through OnStart and OnUpdate to OnFinish, and forwards these
 * calls to its logics. Time is kept in stacks: OnStart makes the first, Merge may add more, and
 * OnUpdate counts them down before the logics run. The lifecycle then decides whether spent
 * stacks, finished logics or either of them end the effect. OnUpdate merely returns false at the
 * end; the holder has to call OnFinish.
 */
#include "battle/effects/StatusEffect.h"

#include "battle/data/StatusEffectData.h"
#include "battle/effects/BaseSubLogic.h"
#include "battle/effects/ShieldLogic.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void DescribeType(engine::TypeBuilder<StatusEffect::EffectDamageType>& type) {
  type.Name("EffectDamageType");
}

void StatusEffect::Describe(engine::TypeBuilder<StatusEffect>& type) {
  using Self = StatusEffect;
  type.Base<CharacterEffect>()
      .Fields<&Self::lifecycle, &Self::effectTag, &Self::effectDamageType, &Self::accumulateDurationType,
              &Self::subLogics>();
  type.Properties<&Self::name, &Self::effectData, &Self::owner, &Self::maxDuration, &Self::remainDuration,
                  &Self::accumulatedTimes, &Self::markedAsRemoveRemotely>();
  type.Property(
      "maker", [](Self& self) { return self.maker.Get(); },
      [](Self& self, engine::SceneObject* maker) { self.maker = maker; });
}

void StatusEffect::OnCreated() {
  if (effectTag.empty()) effectTag = name;
}

// ---- Set-up, merging and start

bool StatusEffect::Validate(engine::SceneObject&) {
  // A timed effect needs a positive duration, and one that waits for its logics needs at least one
  // logic. DurationOrDone needs both: 5 seconds without logics are refused.
  const bool timed = lifecycle == Lifecycle::Duration || lifecycle == Lifecycle::DurationOrDone;
  const bool waits = lifecycle == Lifecycle::AllLogicDone || lifecycle == Lifecycle::DurationOrDone;
  return !(timed && duration <= LFloat::zero) && !(waits && subLogics.empty());
}

bool StatusEffect::Setup(engine::SceneObject& carrier, engine::SceneObject* giver) {
  // Checked again, because AddStatus may have finished a replaced effect since its own check, and
  // a subclass may depend on what that removed.
  if (!Validate(carrier)) return false;
  owner = &carrier;
  maker = giver;
  markedAsRemoveRemotely = isRunning = false;
  for (const auto& logic : subLogics) {
    if (!logic || !logic->Setup(carrier, *this)) return false;
    if (!shieldLogic) shieldLogic = engine::As<ShieldLogic>(logic.Get());
  }
  return true;
}

// The `duplicateDealType` of the new effect decides.
bool StatusEffect::Merge(StatusEffect& other) {
  switch (other.duplicateDealType) {
    case DuplicateDealType::ResetDuration:
      if (!innerDataList_.empty()) {
        innerDataList_.front().duration = innerDataList_.front().remainDuration = GetAdjustedDuration();
      }
      return true;
    case DuplicateDealType::AddDuration:
      // With 3 seconds left and 5 in `other`, 8 remain. `duration` keeps its value, so the
      // remaining time can exceed it.
      if (!innerDataList_.empty()) innerDataList_.front().remainDuration += other.GetAdjustedDuration();
      return true;
    case DuplicateDealType::Restart:
      return false;
    case DuplicateDealType::Accumulate:
      // In a timed effect `accumulatedTimes` counts the stacks beyond the first, so a
      // `maxAccumulateTimes` of 3 allows four. At the limit no stack is added, but
      // AccumulateDuration can still change the times of the present ones.
      if (accumulatedTimes < maxAccumulateTimes) Accumulate();
      AccumulateDuration();
      return true;
    default:
      return true;
  }
}

void StatusEffect::OnStart() {
  isRunning = true;
  accumulatedTimes = 0;
  innerDataList_.assign(1, MakeStack());
  remainDuration = maxDuration = innerDataList_.front().duration;
  for (const auto& logic : subLogics) logic->OnStart();
}

// ---- Stacks

StatusEffect::InnerData StatusEffect::MakeStack() const {
  const LFloat time = GetAdjustedDuration();
  return {lifecycle, time, effectData, time};
}

void StatusEffect::Accumulate() {
  innerDataList_.push_back(MakeStack());
  const StatusEffectData* const data = innerDataList_.back().effectData;
  OnAccumulate();
  for (const auto& logic : subLogics) logic->OnAccumulate(data);
}

void StatusEffect::AccumulateDuration() {
  if (accumulateDurationType == AccumulateDurationType::UseSelfDuration || innerDataList_.empty()) return;
  if (accumulateDurationType == AccumulateDurationType::UseLastDuration) {
    for (InnerData& stack : innerDataList_) stack.duration = stack.remainDuration = GetAdjustedDuration();
    return;
  }
  // The new stack takes part in the comparison: with 2 and 5 seconds left, both go on with 2.
  const LFloat least =
      std::ranges::min_element(innerDataList_, {}, &InnerData::remainDuration)->remainDuration;
  for (InnerData& stack : innerDataList_) stack.remainDuration = least;
}

bool StatusEffect::InnerData::Update() {
  if (lifecycle == Lifecycle::Forever) return true;
  // Stacks of Once and AllLogicDone end in their first tick. An AllLogicDone effect thus runs on
  // with an empty `innerDataList_`, and OnUpdate doesn't look at `timeLeft` for these two.
  if (lifecycle != Lifecycle::Duration && lifecycle != Lifecycle::DurationOrDone) return false;
  remainDuration -= kTick;
  return remainDuration > LFloat::zero;
}

bool StatusEffect::UpdateStacks() {
  // Both become sums: two stacks with 2 and 4 of 5 seconds left give 6 of 10.
  remainDuration = maxDuration = LFloat::zero;
  for (size_t i = 0; i < innerDataList_.size();) {
    InnerData& stack = innerDataList_[i];
    if (stack.Update()) {
      remainDuration += stack.remainDuration;
      maxDuration += stack.duration;
      ++i;
      continue;
    }
    if (accumulateDurationType == AccumulateDurationType::UseSelfDuration && accumulatedTimes > 0) {
      const StatusEffectData* const data = stack.effectData;
      OnAccumulationDecrease();
      for (const auto& logic : subLogics) logic->OnAccumulationDecrease(data);
    }
    // The calls above may have ended the effect, and OnFinish clears the list. `i` stays the same
    // after erasing, as the next stack moves into this place.
    if (i < innerDataList_.size())
      innerDataList_.erase(innerDataList_.begin() + static_cast<std::ptrdiff_t>(i));
  }
  return !innerDataList_.empty();
}

// ---- Each tick, and the end

bool StatusEffect::OnUpdate() {
  const bool timeLeft = UpdateStacks();
  bool anyDoneable = false;
  bool working = false;
  for (const auto& logic : subLogics) {
    const bool works = logic->OnUpdate();
    // This OnUpdate may have ended the whole status effect.
    if (!isRunning) return true;
    if (!logic->doneable()) continue;
    anyDoneable = true;
    working = working || works;
  }
  // Logics that aren't doneable don't count. If none is doneable, work is always left, and
  // AllLogicDone goes on until something else removes the effect.
  const bool workLeft = working || !anyDoneable;
  switch (lifecycle) {
    case Lifecycle::Duration:
      return timeLeft;
    case Lifecycle::Once:
      return false;
    case Lifecycle::Forever:
      return true;
    case Lifecycle::AllLogicDone:
      return workLeft;
    case Lifecycle::DurationOrDone:
      return timeLeft && workLeft;
  }
  return false;
}

void StatusEffect::OnFinish() {
  // Keeps StatusController from updating, finishing or restarting the effect while listeners and
  // logics react. `isRunning` stays true until the last logic has finished.
  isFinishing = true;
  onPreFinished();
  for (const auto& logic : subLogics) logic->OnFinish();
  isRunning = isFinishing = false;
  innerDataList_.clear();
}

void StatusEffect::Resume(LFloat seconds) {
  // With several stacks nothing changes, since one total doesn't tell how much time belongs to
  // which stack.
  if (innerDataList_.size() == 1) innerDataList_.front().remainDuration = remainDuration = seconds;
}

bool StatusEffect::IsAnyLogicAvailable() const {
  return std::ranges::any_of(subLogics, [](const auto& logic) { return logic && logic->IsAvailable(); });
}

}  // namespace battle
