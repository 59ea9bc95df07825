/*
 * Picks the state that a monster enters next by a weighted draw among the actions of one strategy.
 * Init chooses the strategy and the delay, Evaluate waits for that delay and keeps the drawn
 * action in nextAction_, and ChangeToTransitionState enters the state that this action names. Both
 * pointers refer to elements of `strategies`, so that list must not change between Init and their
 * last use.
 */
#include "battle/bots/MonsterActionTrigger.h"

#include "battle/fighters/FactionManager.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

using Lockstep::Math::MathHelper;

void MonsterActionTrigger::TargetFilter::Describe(engine::TypeBuilder<TargetFilter>& type) {
  using Self = TargetFilter;
  type.Fields<&Self::targetType, &Self::distanceMin, &Self::distanceMax>();
}

void MonsterActionTrigger::Action::Describe(engine::TypeBuilder<Action>& type) {
  using Self = Action;
  type.Fields<&Self::probability, &Self::stateName, &Self::targetFilter>();
}

void MonsterActionTrigger::Strategy::Describe(engine::TypeBuilder<Strategy>& type) {
  using Self = Strategy;
  type.Fields<&Self::delayMin, &Self::delayMax, &Self::actions>();
}

void MonsterActionTrigger::Describe(engine::TypeBuilder<MonsterActionTrigger>& type) {
  type.Base<BaseTrigger>();
  type.Fields<&MonsterActionTrigger::strategies>();
}

void MonsterActionTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  nextStrategy_ = nullptr;
  nextAction_ = nullptr;
  monster_ = fsm.GetComponent<Monster>();
  if (!monster_) {
    return engine::Log::Error("{0} is needed for {1} of game object [{2}]", "Monster", GetType().GetName(),
                              fsm.GetSceneObject().GetName());
  }
  // With an empty list `last` would be -1, and std::clamp is undefined if its upper bound is below
  // the lower one. Evaluate returns false while nextStrategy_ is null.
  if (strategies.empty()) return;
  const auto last = static_cast<int32_t>(strategies.size()) - 1;
  // A level outside the list takes the nearest entry: with 3 strategies, level 5 gives index 2 and
  // level -1 gives index 0.
  nextStrategy_ = &strategies[static_cast<size_t>(std::clamp(monster_->strategyLevel, 0, last))];
  delay_ = UtilEx::RandomRange(LFloat(nextStrategy_->delayMin), LFloat(nextStrategy_->delayMax)).ToFloat();
}

bool MonsterActionTrigger::Evaluate(AIBehaviors& fsm) {
  nextAction_ = nullptr;  // the last choice may have been refused
  const auto* const state = engine::As<GameObjectBaseState>(fsm.GetCurrentState());
  if (!monster_ || !nextStrategy_ || !state || state->stateTime.ToFloat() < delay_) return false;
  float total = 0;
  for (const Action& action : nextStrategy_->actions) total += action.probability;
  // The weights needn't add up to 1. With weights 1 and 3, a drawn 0.5 picks the first action, and
  // a drawn 1 or 2.5 the second.
  const float drawn = MathHelper::RandomRatio(total);
  float sum = 0;
  for (const Action& action : nextStrategy_->actions) {
    sum += action.probability;
    if (drawn >= sum) continue;
    // The loop ends here even without a target, so the share of a failed action doesn't pass to
    // the next one in the list.
    if (HasTarget(action.targetFilter)) nextAction_ = &action;
    break;
  }
  return nextAction_ != nullptr;
}

bool MonsterActionTrigger::HasTarget(const TargetFilter& filter) const {
  constexpr float kAnywhere = std::numeric_limits<float>::max();
  const FactionManager& factions = *FactionManager::Instance;
  const Character* target = nullptr;
  if (filter.targetType == TargetFilter::TargetType::Opponent) {
    // Release a locked friend, or the action would aim at it.
    if (!FactionManager::GetLockedOpponent(*monster_)) monster_->lockedOpponent(nullptr);
    target = factions.FindOpponent(monster_.Get(), {}, kAnywhere, CharacterFindMode::Closest);
  } else if (filter.targetType == TargetFilter::TargetType::Friend) {
    target = factions.FindFriend(monster_.Get(), {}, kAnywhere, CharacterFindMode::Closest);
  } else {
    target = monster_->GetSuperior();
  }
  if (!target) return false;
  const float distance = (target->SimulatedPosition() - monster_->SimulatedPosition()).Length();
  // Both limits are inclusive, and only the one fighter found above is measured: with limits 5 and
  // 10, a closest opponent at 3 fails the test even if another stands at 7.
  return distance >= filter.distanceMin && distance <= filter.distanceMax;
}

bool MonsterActionTrigger::ChangeToTransitionState(AIBehaviors& fsm) {
  if (!nextAction_) return false;
  if (BaseState* const state = fsm.GetStateByName(nextAction_->stateName)) {
    return fsm.ChangeActiveState(state, nullptr);
  }
  engine::Log::Error("Cannot find state [{0}] for [{1}]", nextAction_->stateName,
                     fsm.GetSceneObject().GetName());
  return false;
}

}  // namespace battle
