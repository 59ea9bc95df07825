#include "battle/bots/MonsterActionTrigger.h"

#include "battle/fighters/FactionManager.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

using Lockstep::Math::MathHelper;

void MonsterActionTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  nextStrategy = nullptr;
  nextAction = nullptr;
  monster = fsm.GetComponent<Monster>();
  if (!monster) {
    return engine::Log::Error("{0} is needed for {1} of game object [{2}]", "Monster", GetType().GetName(),
                              fsm.GetSceneObject().GetName());
  }
  if (strategies.empty()) return;
  const auto last = static_cast<int32_t>(strategies.size()) - 1;
  nextStrategy = &strategies[static_cast<size_t>(std::clamp(monster->strategyLevel, 0, last))];
  delay = UtilEx::RandomRange(LFloat(nextStrategy->delayMin), LFloat(nextStrategy->delayMax)).ToFloat();
}

bool MonsterActionTrigger::Evaluate(AIBehaviors& fsm) {
  const auto* const state = engine::As<GameObjectBaseState>(fsm.GetCurrentState());
  if (!monster || !nextStrategy || !state || state->stateTime.ToFloat() < delay) return false;
  float total = 0;
  for (const Action& action : nextStrategy->actions) total += action.probability;
  const float drawn = MathHelper::RandomRatio(total);
  float sum = 0;
  for (const Action& action : nextStrategy->actions) {
    sum += action.probability;
    if (drawn >= sum) continue;
    if (HasTarget(action.targetFilter)) nextAction = &action;
    break;
  }
  return nextAction != nullptr;
}

bool MonsterActionTrigger::HasTarget(const TargetFilter& filter) const {
  constexpr float kAnywhere = std::numeric_limits<float>::max();
  const FactionManager& factions = FactionManager::Instance();
  const Character* target = nullptr;
  if (filter.targetType == TargetFilter::TargetType::Opponent) {
    target = factions.FindOpponent(monster.Get(), {}, kAnywhere, CharacterFindMode::Closest);
  } else if (filter.targetType == TargetFilter::TargetType::Friend) {
    target = factions.FindFriend(monster.Get(), {}, kAnywhere, CharacterFindMode::Closest);
  } else {
    target = monster->GetSuperior();
  }
  if (!target) return false;
  const float distance = (target->SimulatedPosition() - monster->SimulatedPosition()).Length();
  return distance >= filter.distanceMin && distance <= filter.distanceMax;
}

void MonsterActionTrigger::ChangeToTransitionState(AIBehaviors& fsm) {
  if (!nextAction) return;
  if (BaseState* const state = fsm.GetStateByName(nextAction->stateName)) {
    return fsm.ChangeActiveState(state, nullptr);
  }
  engine::Log::Error("Cannot find state [{0}] for [{1}]", nextAction->stateName,
                     fsm.GetSceneObject().GetName());
}

// ---- Description

void DescribeType(engine::TypeBuilder<MonsterActionTrigger::TargetFilter::TargetType>& type) {
  using T = MonsterActionTrigger::TargetFilter::TargetType;
  type.Name("MonsterActionTrigger.TargetFilter.TargetType").Enumerator("Opponent", T::Opponent);
  type.Enumerator("Friend", T::Friend).Enumerator("Superior", T::Superior);
}

void MonsterActionTrigger::TargetFilter::Describe(engine::TypeBuilder<TargetFilter>& type) {
  using Self = TargetFilter;
  type.Name("MonsterActionTrigger.TargetFilter").Field("targetType", &Self::targetType);
  type.Field("distanceMin", &Self::distanceMin).Field("distanceMax", &Self::distanceMax);
}

void MonsterActionTrigger::Action::Describe(engine::TypeBuilder<Action>& type) {
  type.Name("MonsterActionTrigger.Action").Field("probability", &Action::probability);
  type.Field("stateName", &Action::stateName).Field("targetFilter", &Action::targetFilter);
}

void MonsterActionTrigger::Strategy::Describe(engine::TypeBuilder<Strategy>& type) {
  type.Name("MonsterActionTrigger.Strategy").Field("delayMin", &Strategy::delayMin);
  type.Field("delayMax", &Strategy::delayMax).Field("actions", &Strategy::actions);
}

void MonsterActionTrigger::Describe(engine::TypeBuilder<MonsterActionTrigger>& type) {
  type.Name("MonsterActionTrigger").Base<BaseTrigger>();
  type.Field("strategies", &MonsterActionTrigger::strategies);
}

}  // namespace battle
