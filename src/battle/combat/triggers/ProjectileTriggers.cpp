/*
 * Tests who owns a projectile and whether its owner or target is still valid. The shared `Init`
 * looks up the controller that the `Evaluate` methods read, and without one they all return false.
 */
#include "battle/combat/triggers/ProjectileTriggers.h"

#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/base/Log.h"

namespace battle {

void ProjectileBaseTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  // A controller set beforehand is kept; a missing one is only logged.
  if (!controller) controller = fsm.GetComponent<ProjectileController>();
  if (controller) return;
  engine::Log::Info("[{0}] is needed for [{1}] of [{2}]", "ProjectileController", GetType().GetName(),
                    fsm.GetSceneObject().GetName());
}

bool ProjectileOwnerDeadTrigger::Evaluate(AIBehaviors&) {
  return controller && !UtilEx::IsValid(controller->owner());
}

bool ProjectileTargetDeadTrigger::Evaluate(AIBehaviors&) {
  return controller && !UtilEx::IsValid(controller->target());
}

void ProjectileOwnedByTrigger::Describe(engine::TypeBuilder<ProjectileOwnedByTrigger>& type) {
  type.Base<ProjectileBaseTrigger>();
  type.Fields<&ProjectileOwnedByTrigger::ownedByTargets>();
}

bool ProjectileOwnedByTrigger::Evaluate(AIBehaviors&) {
  const FightableCharacter* const owner = controller ? controller->owner() : nullptr;
  const Player* const self = Battlefield::current->GetSelfPlayer();
  // Without a player of this device there is nobody to compare with, so no flag can pass.
  if (!owner || !self) return false;
  // One matching flag is enough: LocalPlayer and LocalPlayerOpponent together, value 5, accept
  // this player's projectiles and those of its opponents, but not those of its friends.
  return (HasAny(ownedByTargets, OwnedByTarget::LocalPlayer) && owner == self) ||
         (HasAny(ownedByTargets, OwnedByTarget::LocalPlayerFriend) &&
          FactionManager::IsFriendlyFaction(owner, self)) ||
         (HasAny(ownedByTargets, OwnedByTarget::LocalPlayerOpponent) &&
          FactionManager::IsAgainstFaction(*owner, *self));
}

}  // namespace battle
