/*
 * Evaluates a tree of conditions from the top down. The free functions walk one level and call
 * back into its nodes, which is how a call reaches the whole tree. `HandleInit` must run before
 * evaluation, as it gives each node the status effect whose data its test may read.
 */
#include "battle/effects/LogicConditionBase.h"

namespace battle {

void LogicConditionBase::Describe(engine::TypeBuilder<LogicConditionBase>& type) {
  using Self = LogicConditionBase;
  type.Base<Component>().Fields<&Self::invertResult, &Self::checkTarget, &Self::subConditions>();
}

void LogicConditionBase::HandleInit(FightableCharacter& character, StatusEffect& effect) {
  statusEffect = &effect;
  Init(character);
  InitConditions(subConditions, character, effect);
}

void LogicConditionBase::UpdateStatus(FightableCharacter& character) {
  UpdateConditions(subConditions, character);
}

BattleEventFlag LogicConditionBase::GetBattleEvents() const {
  BattleEventFlag events = OwnEvents();
  for (const auto& condition : subConditions) {
    if (condition) events |= condition->GetBattleEvents();
  }
  return events;
}

bool LogicConditionBase::HandleEvaluate(FightableCharacter* self, const ConditionArgs& args) const {
  FightableCharacter* const subject =
      allowSpecifyCheckTarget() && checkTarget == CheckTarget::Target ? args.target.Get() : self;
  // A missing fighter or a disabled node fails outright, even with `invertResult` set.
  if (!subject || !IsEnabled()) return false;
  const bool inverted = canInvertResult() && invertResult;
  // Inversion flips only the node's own test. The children get `self`, not `subject`, since each
  // picks its fighter by its own `checkTarget`.
  return Evaluate(*subject, args) != inverted && AnyHolds(subConditions, self, args);
}

void InitConditions(const LogicConditions& conditions, FightableCharacter& character, StatusEffect& effect) {
  for (const auto& condition : conditions) {
    if (condition) condition->HandleInit(character, effect);
  }
}

void UpdateConditions(const LogicConditions& conditions, FightableCharacter& character) {
  for (const auto& condition : conditions) {
    if (condition) condition->UpdateStatus(character);
  }
}

bool AnyHolds(const LogicConditions& conditions, FightableCharacter* self, const ConditionArgs& args) {
  // An empty list holds, but a list with only null entries does not.
  return conditions.empty() || std::ranges::any_of(conditions, [&](const auto& condition) {
           return condition && condition->HandleEvaluate(self, args);
         });
}

}  // namespace battle
