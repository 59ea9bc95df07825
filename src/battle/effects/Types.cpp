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
  Registry::Add<StatusController>();
  Registry::Add<StatusEffectEx>();
  Registry::Add<StatusEffectManager>();
  Registry::Add<StatusEffects>();
  Registry::Add<StatusEffectState>();

  Registry::Add<ChangeHPLogic>();
  Registry::Add<ChangeSPLogic>();
  Registry::Add<ChangeTPLogic>();
  Registry::Add<ChangeXPLogic>();
  Registry::Add<ChangeGoldLogic>();
  Registry::Add<ShieldLogic>();
  Registry::Add<AlterAttributeLogic>();
  Registry::Add<EnhancementLogic>();
  Registry::Add<BattleEnhancementLogic>();
  Registry::Add<StunLogic>();
  Registry::Add<FreezeLogic>();
  Registry::Add<InvisibilityLogic>();
  Registry::Add<ImmnueBuffsLogic>();
  Registry::Add<OverrideInvincibleLogic>();
  Registry::Add<LockMakerAsOpponentLogic>();
  Registry::Add<CharacterStatusLogic>();
  Registry::Add<GenerateProjectailLogic>();
  Registry::Add<ProjectileFollowLogic>();
  Registry::Add<WeaponDoubleAttackLogic>();
  Registry::Add<AttackAddOnEffects>();
  Registry::Add<BuffTimerLogic>();
  Registry::Add<ExtraBuffTimeBonusLogic>();
  Registry::Add<TriggerActionLogic>();

  Registry::Add<LogicBattleEventCondition>();
  Registry::Add<LogicAttrCondition>();
  Registry::Add<LogicBuffCondition>();

  Registry::Add<AddBuffAction>();
  Registry::Add<RemoveBuffAction>();
  Registry::Add<ChangeAttrAction>();
  Registry::Add<GenerateProjectailAction>();
  Registry::Add<AddFXAction>();
  Registry::Add<CallMountAction>();
  Registry::Add<CharacterCommandAction>();
  Registry::Add<EnhanceAttackingAction>();
  Registry::Add<GlobalMarkLogicAction>();
}

}  // namespace battle
