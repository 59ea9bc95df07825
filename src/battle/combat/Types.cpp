/*
 * Hands the combat classes to the engine's type registry through a single function,
 * RegisterCombatTypes. It keeps no state of its own and only lists types, grouped by their role:
 * attack and damage components, projectiles, states, filters and triggers. The headers above are
 * needed because the lists name the classes themselves as template arguments.
 */
#include "battle/combat/Types.h"

#include "battle/combat/CharacterAttackBox.h"
#include "battle/combat/Damage.h"
#include "battle/combat/projectiles/Projectile.h"
#include "battle/combat/projectiles/ProjectileCurveState.h"
#include "battle/combat/projectiles/ProjectileEndStates.h"
#include "battle/combat/projectiles/ProjectileStatusEffectState.h"
#include "battle/combat/states/AttackStateAI.h"
#include "battle/combat/states/AttackStateDragon.h"
#include "battle/combat/states/CharacterFilter.h"
#include "battle/combat/states/CharacterHPFilter.h"
#include "battle/combat/states/CharacterStatesManager.h"
#include "battle/combat/states/EnableState.h"
#include "battle/combat/states/HitBaseState.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/combat/triggers/CharacterTriggers.h"
#include "battle/combat/triggers/CollisionControllerTrigger.h"
#include "battle/combat/triggers/DistanceToTargetTrigger.h"
#include "battle/combat/triggers/PlayerTriggers.h"
#include "battle/combat/triggers/ProjectileTriggers.h"
#include "battle/combat/triggers/SkillTrigger.h"
#include "battle/combat/triggers/StateTriggers.h"

namespace battle {

void RegisterCombatTypes() {
  // The base controller stands before CollisionAttackController, whose Describe names it as its
  // base. ParryData has a Describe as well but isn't listed; it is a field of Damage.
  engine::AddTypes<CharacterAttackController, CollisionAttackController, CharacterAttackBox, Damage>();
  engine::AddTypes<Projectile, ProjectileController, ProjectileState, ProjectileCurveState,
                   ProjectileStatusEffectState, ProjectileFoodState, ProjectileDeadState>();
  engine::AddTypes<AttackStateEx, AttackStateAI, AttackStateDragon, DeadAttackState>();
  engine::AddTypes<IdleStateEx, GotHitStateEx, SendEventState, PlaceholderState, BlankState, BornState,
                   DeadStateEx, DestroyState, DestroySimpleState, EnableState, CharacterEnableState,
                   HitBaseState>();
  engine::AddTypes<CharacterStatesManager, CharacterFilter, CharacterHPFilter>();
  // CollisionControllerTrigger relies on the mask that CollisionAttackController gathers, so the
  // two belong together although they stand in different groups.
  engine::AddTypes<StateEndTrigger, StageTimeTrigger, FullMapBattleTrigger, InBattleStageTrigger,
                   BossStageTrigger, LoadingCompletedTrigger, ProbabilityTrigger, CooldownFinishedTrigger,
                   GlobalMarkTrigger, AttackAnmFrameTrigger, EventReceivedTrigger, AccumulatedTimerTrigger,
                   AttackIdleTimerTrigger, CharacterHPTrigger, CharacterStatusTrigger, CheckSPTrigger,
                   PuppetCountTrigger, CharacterCommandTrigger, FightingTrigger, FallTrigger,
                   DistanceToTargetTrigger, CollisionControllerTrigger>();
  // A new class joins the group that fits it, with its header included above.
  engine::AddTypes<SkillTrigger, PlayerAttackEndTrigger, SpecifiedHitTrigger, PlayerStatusTrigger,
                   BattleKeyStateTrigger, PlayerInteractTrigger, AmmoCountTrigger>();
  // These depend on a projectile's owner or target, so they stand apart from the triggers for
  // fighters and stages.
  engine::AddTypes<ProjectileOwnerDeadTrigger, ProjectileTargetDeadTrigger, ProjectileOwnedByTrigger>();
}

}  // namespace battle
