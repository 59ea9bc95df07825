/*
 * Makes the classes of status effects known to the engine, in one call each for the components,
 * the logics, the conditions and the actions. The full definition of each class is needed for
 * this, hence the many includes. A new class of one of these kinds needs its header and an entry
 * here.
 */
#include "battle/effects/Types.h"

#include "battle/effects/AddOnLogics.h"
#include "battle/effects/BuffActions.h"
#include "battle/effects/ChangeAttrAction.h"
#include "battle/effects/CombatActions.h"
#include "battle/effects/ControlLogics.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/LogicConditions.h"
#include "battle/effects/ShieldLogic.h"
#include "battle/effects/ShotLogics.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffectState.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/TriggerActionLogic.h"
#include "battle/effects/ValueLogics.h"

namespace battle {

void RegisterEffectTypes() {
  using engine::Registry;
  engine::AddTypes<StatusController, StatusEffectEx, StatusEffectManager, StatusEffects, StatusEffectState>();

  // Lists the logics that a template can contain. Shared bases such as ChangeValueLogic,
  // StoppableValueLogic and CharacterCooldownLogic are left out, as they cannot be created by
  // themselves; the derived classes name them in their Describe.
  engine::AddTypes<ChangeHPLogic, ChangeSPLogic, ChangeTPLogic, ChangeXPLogic, ChangeGoldLogic, ShieldLogic,
                   AlterAttributeLogic, EnhancementLogic, BattleEnhancementLogic, StunLogic, FreezeLogic,
                   InvisibilityLogic, ImmnueBuffsLogic, OverrideInvincibleLogic, LockMakerAsOpponentLogic,
                   CharacterStatusLogic, GenerateProjectailLogic, ProjectileFollowLogic,
                   WeaponDoubleAttackLogic, AttackAddOnEffects, BuffTimerLogic, ExtraBuffTimeBonusLogic,
                   TriggerActionLogic>();

  engine::AddTypes<LogicBattleEventCondition, LogicAttrCondition, LogicBuffCondition>();

  engine::AddTypes<AddBuffAction, RemoveBuffAction, ChangeAttrAction, GenerateProjectailAction, AddFXAction,
                   CallMountAction, CharacterCommandAction, EnhanceAttackingAction, GlobalMarkLogicAction>();
}

}  // namespace battle
