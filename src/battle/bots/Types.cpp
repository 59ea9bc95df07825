/*
 * Makes the bots' states, triggers and components known to the engine, and installs the function
 * that gives a player its bot brain. The bases RobotAimTrigger and RobotFindTrigger aren't listed,
 * as only their subclasses can be created.
 */
#include "battle/bots/Types.h"

#include "battle/bots/AIStates.h"
#include "battle/bots/MonsterActionTrigger.h"
#include "battle/bots/RobotStates.h"
#include "battle/bots/RobotTriggers.h"
#include "battle/bots/SkillTriggerAI.h"

namespace battle {

void RegisterBotTypes() {
  engine::AddTypes<RobotAI, RobotActionAIState, RobotAttackState, RobotFollowState, RobotFollowRuneState,
                   RobotFrogFollowState>();
  engine::AddTypes<RobotAttackDistanceTrigger, RobotCharacterSkillTrigger, RobotSecretSkillTrigger,
                   RobotHasWeaponTrigger, RobotFindFoodTrigger, RobotFindWeaponTrigger,
                   RobotFindFriendTrigger, RobotFindOppoTrigger, SkillTriggerAI, MonsterActionTrigger>();
  engine::AddTypes<IdleStateAI, FleeStateEx, FollowStateEx, PatrolPointStateEx, FindAIMoveTargetState,
                   AIMoveTarget>();
  // Calling this twice for one player returns the RobotAI that it already has.
  BotBrain::add = [](engine::SceneObject& player) -> BotBrain* {
    return &player.GetOrAddComponent<RobotAI>();
  };
}

}  // namespace battle
