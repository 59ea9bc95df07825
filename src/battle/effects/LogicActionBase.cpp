/*
 * Runs an action for a status effect on the fighters it should reach. `HandleInit` has to come
 * first, since it stores the effect whose data and name derived actions read. `HandleExecute` then
 * either passes both fighters straight to the derived action, or gathers targets by `actionTarget`
 * and acts on them one by one.
 */
#include "battle/effects/LogicActionBase.h"

#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/FixedPointFields.h"

namespace battle {

void LogicActionBase::Describe(engine::TypeBuilder<LogicActionBase>& type) {
  using Self = LogicActionBase;
  type.Base<Component>().Fields<&Self::actionTarget, &Self::oppoRadius, &Self::puppetCondition>();
}

void LogicActionBase::HandleInit(FightableCharacter& character, StatusEffect& effect) {
  statusEffect = &effect;
  Init(character);
}

void LogicActionBase::HandleExecute(FightableCharacter* self, FightableCharacter* target,
                                    const ActionArgs& args) {
  // Without targets to find, the action runs once with both pointers as they came, null included,
  // and `actionTarget` has no effect.
  if (!needTarget()) return Execute(self, target, args);
  // Copy the targets: acting on one may run this action again, or remove a later one.
  std::vector<FightableCharacter*> found;
  GetActionTargets(self, target, found);
  const std::vector<engine::Ref<FightableCharacter>> targetsToHandle(found.begin(), found.end());
  for (const auto& character : targetsToHandle) {
    if (character) Execute(*character, args);
  }
}

void LogicActionBase::GetActionTargets(FightableCharacter* self, FightableCharacter* target,
                                       std::vector<FightableCharacter*>& list) const {
  const FactionManager& factions = *FactionManager::Instance;
  switch (actionTarget) {
    case ActionTarget::Self:
      // A missing fighter adds nothing to the list, so an action that needs it does nothing
      // instead of failing.
      if (self) list.push_back(self);
      return;
    case ActionTarget::Target:
      if (target) list.push_back(target);
      return;
    case ActionTarget::Puppet:
      if (self) Battlefield::current->FindPuppets(puppetCondition, *self, list);
      return;
    case ActionTarget::OpposInTargetRadius:
      if (target) factions.GetLFriends(target, list, true, oppoRadius);
      return;
    case ActionTarget::OpposInSelfRadius:
      if (self) factions.GetLOpponents(self, list, true, oppoRadius);
      return;
    case ActionTarget::FriendsInSelfRadius:
      if (self) factions.GetLFriends(self, list, true, oppoRadius);
      return;
  }
}

}  // namespace battle
