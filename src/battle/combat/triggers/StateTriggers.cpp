/*
 * Decides whether a state machine may leave its current state, by asking that state, the
 * battlefield, chance, marks, the animation, a heard event or a timer. Init runs when the state is
 * entered and prepares what Evaluate reads, while Evaluate itself changes no member of its
 * trigger. The tests of stage time, map and loading read through Battlefield::current and so need
 * a battle to exist.
 */
#include "battle/combat/triggers/StateTriggers.h"

#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "engine/scene/animation/LayeredAnimation.h"
#include "lockstep/states/AnimationBasedState.h"
#include "lockstep/states/CooldownBaseState.h"

namespace battle {

bool StateEndTrigger::Evaluate(AIBehaviors& fsm) {
  // In a state of another type there is no `isFinished` to read, and the trigger doesn't pass.
  const auto* const state = engine::As<GameObjectBaseState>(fsm.GetCurrentState());
  return state && state->isFinished;
}

void StageTimeTrigger::Describe(engine::TypeBuilder<StageTimeTrigger>& type) {
  type.Base<BaseTrigger>().Fields<&StageTimeTrigger::minTimeInclusive, &StageTimeTrigger::maxTimeExclusive>();
}

bool StageTimeTrigger::Evaluate(AIBehaviors&) {
  return Battlefield::current->IsStageTimeIn(minTimeInclusive, maxTimeExclusive);
}

bool FullMapBattleTrigger::Evaluate(AIBehaviors&) {
  return Battlefield::current->isFullMapBattle();
}

bool InBattleStageTrigger::Evaluate(AIBehaviors&) {
  return Battlefield::current != nullptr;
}

bool LoadingCompletedTrigger::Evaluate(AIBehaviors&) {
  return Battlefield::current->isLoadingCompleted();
}

void ProbabilityTrigger::Describe(engine::TypeBuilder<ProbabilityTrigger>& type) {
  type.Base<BaseTrigger>().Fields<&ProbabilityTrigger::probability>();
}

bool ProbabilityTrigger::Evaluate(AIBehaviors&) {
  // No result is kept, so the chance counts per evaluation, not per stay in the state: at one
  // half, two evaluations pass at least once in three cases out of four.
  return UtilEx::TestRatio(probability);
}

void CooldownFinishedTrigger::Describe(engine::TypeBuilder<CooldownFinishedTrigger>& type) {
  type.Base<BaseTrigger>();
  type.Fields<&CooldownFinishedTrigger::observingState>();
}

bool CooldownFinishedTrigger::Evaluate(AIBehaviors& fsm) {
  const auto* const state = engine::As<CooldownBaseState>(fsm.FindNamesake(observingState.Get()));
  // A state that isn't found, or that has no cooldown, counts as ready.
  return !state || state->CooldownFinished();
}

// ---- Marks

void GlobalMarkTrigger::Describe(engine::TypeBuilder<GlobalMarkTrigger>& type) {
  using Self = GlobalMarkTrigger;
  type.Base<BaseTrigger>().Fields<&Self::markScope, &Self::checkType, &Self::marks>();
}

void GlobalMarkTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  // The object found at the first entry is kept for later ones. If none is found, the error is
  // logged at each entry and Evaluate lets the trigger pass.
  if (!go_) go_ = fsm.GetComponent<GameplayObject>();
  if (go_) return;
  engine::Log::Error("{0} is needed for {1} of game object [{2}]", "GameplayObject", GetType().GetName(),
                     fsm.GetSceneObject().GetName());
}

bool GlobalMarkTrigger::Evaluate(AIBehaviors&) {
  // The test for an empty list is needed for ContainsAny, as `any_of` is false for no elements
  // while `all_of` is true.
  if (!go_ || marks.empty()) return true;
  const auto isSet = [&](const std::string& mark) { return go_->ContainsStateGlobalMark(mark, markScope); };
  return checkType == CheckType::ContainsAll ? std::ranges::all_of(marks, isSet)
                                             : std::ranges::any_of(marks, isSet);
}

// ---- Animation

void AttackAnmFrameTrigger::Describe(engine::TypeBuilder<AttackAnmFrameTrigger>& type) {
  using Self = AttackAnmFrameTrigger;
  type.Base<BaseTrigger>().Fields<&Self::changeMinFrame, &Self::changeMaxFrame>();
}

// Asks the state whether the animation plays: the rendered animation may be ahead or behind.
bool AttackAnmFrameTrigger::Evaluate(AIBehaviors& fsm) {
  const auto* const state = engine::As<AnimationBasedState>(fsm.GetCurrentState());
  auto* const animation = fsm.GetSceneObject().GetComponentInChildren<engine::LayeredAnimation>(true);
  if (!state || !animation || state->animationStates.empty() || !state->animationStates.front()) return false;
  const std::string& name = state->animationStates.front()->name;
  if (!animation->FindClip(name, 0)) return false;
  int32_t frame = state->curAnimFrame;
  // Once the animation has stopped, the clip's end stands in for the current frame: 0.5 seconds at
  // 30 frames per second give 15, so a range up to 15 still passes and one up to 14 doesn't.
  // Without a clip the state's own frame is used.
  if (!state->isAnimPlaying) {
    const engine::AnimationClip* const clip = animation->GetAnimationClipByName(name, 0);
    if (clip) frame = engine::TruncateTo<int32_t>(clip->length * clip->frameRate);
  }
  // Both ends belong to the range, and a maximum of 0 means frame 0 here, not the animation's end.
  return changeMinFrame <= frame && frame <= changeMaxFrame;
}

// ---- Events

void EventReceivedTrigger::Describe(engine::TypeBuilder<EventReceivedTrigger>& type) {
  type.Base<BaseTrigger>().Fields<&EventReceivedTrigger::eventName>();
}

void EventReceivedTrigger::OnCreated() {
  BaseTrigger::OnCreated();
  event_.Listen(*this, eventName);
}

void EventReceivedTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  // Listening goes on from creation, so whatever was heard before this entry must be dropped or it
  // would pass the trigger at once.
  event_.Clear();
}

// ---- Timers

void AccumulatedTimerTrigger::Describe(engine::TypeBuilder<AccumulatedTimerTrigger>& type) {
  type.Base<TimerTrigger>();
  type.Fields<&AccumulatedTimerTrigger::triggerMode>();
}

// Draws the random duration at the first entry, not on creation: clients create characters at different
// times.
void AccumulatedTimerTrigger::Init(AIBehaviors&) {
  // Later entries skip the reset, which lets the time run on. `isTaken_` isn't cleared either, so
  // with TriggerOnce the trigger never passes again after it was taken.
  if (!std::exchange(isInitialized_, true)) ResetTimer(GetDuration());
}

void AttackIdleTimerTrigger::Init(AIBehaviors& fsm) {
  // Unlike the accumulated timer, this one starts over with a new duration at each entry. An
  // object without a FightableCharacter uses it unscaled.
  const LFloat duration = GetDuration();
  const auto* const fighter = fsm.GetComponent<FightableCharacter>();
  ResetTimer(fighter ? fighter->ScaleAttackIdle(duration) : duration);
}

}  // namespace battle
