/*
 * Turns events of the fighter with the effect into runs of the effect's actions. The conditions
 * tell which events matter; OnStart subscribes to these and OnFinish unsubscribes. Each handler
 * writes its event into the shared `conArgs_` and calls CheckTrigger, which tests the cooldown and
 * the conditions. OnTriggered then rolls the chance, runs the actions and counts the trigger.
 * Actions can raise new events before the first has returned, so this path must cope with being
 * entered again.
 */
#include "battle/effects/TriggerActionLogic.h"

#include "battle/data/StatusEffectDataManager.h"
#include "core/FixedPointFields.h"
#include "core/MessengerEvents.h"
#include "core/UtilExRandom.h"
#include "engine/base/Log.h"

namespace battle {

void CharacterCooldownLogic::Describe(engine::TypeBuilder<CharacterCooldownLogic>& type) {
  using Self = CharacterCooldownLogic;
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&Self::logicCooldownTime, &Self::startWithCooldown>();
}

void TriggerActionLogic::Describe(engine::TypeBuilder<TriggerActionLogic>& type) {
  using Self = TriggerActionLogic;
  type.In("StatusEffectNameSpace").Base<CharacterCooldownLogic>();
  type.Fields<&Self::resetCooldwonOnAction, &Self::triggerRatio, &Self::maxTriggerTimes,
              &Self::triggerOnStart, &Self::triggerOnAvailable, &Self::triggerOnFinished,
              &Self::assistChainID, &Self::ignoreTriggerRatioOfConfig, &Self::conditions, &Self::actions>();
}

// ---- Cooldown

void CharacterCooldownLogic::OnStart() {
  if (effectData()) {
    // Keep the rounding to single precision: all versions of the client must use the same cooldown.
    cooldownFromData_ = LFloat(effectData()->logicCooldownTime.ToFloat());
  }
  // Clears what is left of an earlier run. The number from the data must be read before this
  // point, because ResetCooldown uses it.
  cooldown_ = {};
  if (startWithCooldown) ResetCooldown();
}

void CharacterCooldownLogic::ResetCooldown() {
  // A cooldown from the data table wins over the field `logicCooldownTime`.
  cooldown_ = Expiry(cooldownFromData_.value_or(logicCooldownTime));
}

bool CharacterCooldownLogic::IsCooldownFinished() const {
  return cooldown_.IsReached();
}

// ---- Start and end

void TriggerActionLogic::OnCreated() {
  // Collects the events of all conditions, so that ListenAll subscribes to nothing that no
  // condition asks for. An effect whose conditions name no event can still trigger through
  // `triggerOnStart`, `triggerOnAvailable` or `triggerOnFinished`.
  listeningBattleEvents_ = BattleEventFlag::None;
  for (const auto& condition : conditions) {
    if (condition) listeningBattleEvents_ |= condition->GetBattleEvents();
  }
}

void TriggerActionLogic::OnStart() {
  CharacterCooldownLogic::OnStart();
  if (const StatusEffectData* const data = effectData()) {
    // `ignoreTriggerRatioOfConfig` concerns the probability alone; the limit of triggers comes
    // from the data whenever there is any.
    if (!ignoreTriggerRatioOfConfig) ratioFromData_ = data->triggerRatio;
    timesFromData_ = data->maxTriggerTimes;
  }
  InitConditions(conditions, *character, *statusEffect);
  for (const auto& action : actions) {
    if (action) action->HandleInit(*character, *statusEffect);
  }
  // Starts with the share of the first stack; OnAccumulate adds the others. Three stacks with a
  // ratio of 0.2 each give a probability of 0.6.
  accumulatedTriggerRatio_ = ratioFromData_.value_or(triggerRatio);
  triggeredTimes_ = triggeredTimesClearOnFinish_ = 0;
  // Must be set before the trigger at the start, since CheckTrigger ignores everything while the
  // logic is off. The conditions, actions and counters must be ready by then too, because actions
  // may run at once.
  isOn_ = true;
  ListenAll(true);
  if (triggerOnStart) OnPlain(BattleEventFlag::None);
}

void TriggerActionLogic::OnFinish() {
  // Switched off first, so that an event still being delivered to this logic has no effect.
  // `triggeredTimes_` keeps its count until the next start.
  isOn_ = false;
  triggeredTimesClearOnFinish_ = 0;
  // The fighter may be gone already, and ListenAll needs it to reach the events.
  if (character) ListenAll(false);
}

template <class Event, class... A>
void TriggerActionLogic::ListenTo(BattleEventFlag flag, Event& event,
                                  void (TriggerActionLogic::*handler)(A...), bool listen) {
  // The same test guards both directions. `listeningBattleEvents_` is set in OnCreated and must
  // not change while the logic runs, or some subscriptions would stay behind.
  if (!HasAny(listeningBattleEvents_, flag)) return;
  if (listen) {
    Listen(event, handler);
  } else {
    StopListening(event, handler);
  }
}

void TriggerActionLogic::ListenAll(bool listen) {
  using Self = TriggerActionLogic;
  FightableCharacter& carrier = *character;
  ListenTo(BattleEventFlag::OnHPChanged, carrier.onHPChanged, &Self::OnHPChanged, listen);
  ListenTo(BattleEventFlag::OnSPChanged, carrier.onSPChanged, &Self::OnSPChanged, listen);
  ListenTo(BattleEventFlag::OnTPChanged, carrier.onTPChanged, &Self::OnTPChanged, listen);
  ListenTo(BattleEventFlag::OnFuryChanged, carrier.onFuryChanged, &Self::OnFuryChanged, listen);
  ListenTo(BattleEventFlag::OnAttacking, carrier.onAttacking, &Self::OnAttacking, listen);
  ListenTo(BattleEventFlag::OnAssistAttacking, carrier.onAssistAttacking, &Self::OnAssistAttacking, listen);
  ListenTo(BattleEventFlag::OnAttacked, carrier.onAttacked, &Self::OnAttacked, listen);
  ListenTo(BattleEventFlag::OnDamaged, carrier.onDamaged, &Self::OnDamaged, listen);
  ListenTo(BattleEventFlag::OnParried, carrier.onParried, &Self::OnParried, listen);
  ListenTo(BattleEventFlag::OnBuffAdded, carrier.onBuffAdded, &Self::OnBuffAdded, listen);
  ListenTo(BattleEventFlag::OnNewState, carrier.onNewState, &Self::OnNewState, listen);
  ListenTo(BattleEventFlag::OnAttackingBuff, carrier.onAttackingBuff, &Self::OnAttackingBuff, listen);
  ListenTo(BattleEventFlag::OnAddingBuff, carrier.onBuffAdding, &Self::OnAddingBuff, listen);
  ListenTo(BattleEventFlag::OnPuppetGanerated, carrier.onReceivePuppetGenerated,
           &Self::OnReceivePuppetGenerated, listen);
  ListenTo(BattleEventFlag::OnEnterGrass, carrier.onEnterGrass, &Self::OnEnterGrass, listen);
  ListenTo(BattleEventFlag::OnExitGrass, carrier.onExitGrass, &Self::OnExitGrass, listen);
  ListenTo(BattleEventFlag::OnGetWeapon, carrier.onGetWeapon, &Self::OnGetWeapon, listen);
  // The end of the effect is an event of the effect, not of the fighter, and has no flag. Its own
  // setting decides about the subscription.
  if (!triggerOnFinished) return;
  if (listen) {
    Listen(statusEffect->onPreFinished, &Self::OnEffectFinished);
  } else {
    StopListening(statusEffect->onPreFinished, &Self::OnEffectFinished);
  }
}

bool TriggerActionLogic::OnUpdate() {
  // The conditions are updated before the check, so that a trigger in this tick sees their present
  // state.
  UpdateConditions(conditions, *character);
  // If the chance fails and `resetCooldwonOnAction` is set, no cooldown starts, so the next tick
  // rolls again.
  if (triggerOnAvailable && IsAvailable()) OnPlain(BattleEventFlag::None);
  return true;
}

LFloat TriggerActionLogic::RatioOf(const StatusEffectData* data) const {
  // Adding and removing a stack both use this, so a stack takes away what it added if it comes
  // with the same data. Without data, the ratio found at the start counts, then the field.
  return data && !ignoreTriggerRatioOfConfig ? data->triggerRatio : ratioFromData_.value_or(triggerRatio);
}

// ---- Events

ConditionArgs& TriggerActionLogic::Begin(BattleEventFlag eventType) {
  // Conditions read the same object for all events. Without the reset, a value such as `hpChange`
  // from an earlier event would still be there for the next.
  conArgs_.Reset();
  conArgs_.eventType = eventType;
  return conArgs_;
}

void TriggerActionLogic::OnPlain(BattleEventFlag event) {
  Begin(event);
  CheckTrigger();
}

void TriggerActionLogic::OnChanged(BattleEventFlag event, ChangeStatus changeStatus) {
  Begin(event).changeStatus = changeStatus;
  CheckTrigger();
}

void TriggerActionLogic::OnHPChanged(ChangeStatus changeStatus, int32_t hpChange) {
  Begin(BattleEventFlag::OnHPChanged).hpChange = hpChange;
  conArgs_.changeStatus = changeStatus;
  CheckTrigger();
}

void TriggerActionLogic::OnFight(BattleEventFlag event, const FightContext& context) {
  Begin(event).From(context);
  CheckTrigger();
}

void TriggerActionLogic::OnBuff(BattleEventFlag event, FightableCharacter* other, const std::string& buffName,
                                StatusEffectType type) {
  ConditionArgs& args = Begin(event);
  args.target = other;
  args.buffName = buffName;
  // A direct cast: the values of StatusEffectType must equal the bits of BuffFlag. The weapon type
  // in OnNewState goes through a converter instead.
  args.buffType = static_cast<BuffFlag>(type);
  CheckTrigger();
}

void TriggerActionLogic::OnAttackingBuff(const FightContext& context, const std::string& buffName,
                                         StatusEffectType type) {
  ConditionArgs& args = Begin(BattleEventFlag::OnAttackingBuff);
  args.From(context);
  args.buffName = buffName;
  args.buffType = static_cast<BuffFlag>(type);
  CheckTrigger();
}

void TriggerActionLogic::OnNewState(const std::string& stateName, WeaponType weaponType, StateFlag type,
                                    const std::string& prevStateName) {
  ConditionArgs& args = Begin(BattleEventFlag::OnNewState);
  args.weaponType = WeaponTypeConverter::ToFlag(weaponType);
  args.selfState = stateName;
  args.selfPrevState = prevStateName;
  args.stateType = type;
  CheckTrigger();
}

// ---- The trigger

void TriggerActionLogic::CheckTrigger() {
  // An earlier listener of the same event may have ended the effect.
  if (!isOn_ || tooDeep_ || !IsAvailable() || !AnyHolds(conditions, character.Get(), conArgs_)) return;
  // `depth_` counts the triggers that are running inside each other. With 64 of them running, the
  // next one is refused and `tooDeep_` blocks the rest. Without that flag, each level could start
  // a new chain on its way back, and the total number of runs could explode.
  if (depth_ == kMaxDepth) {
    engine::Log::Error("Status effect [{0}] triggers itself without end", statusEffect->name);
    tooDeep_ = true;
    return;
  }
  ++depth_;
  OnTriggered();
  // Uses members after the actions have run, so this object must outlive a removal of its effect
  // during OnTriggered.
  if (--depth_ == 0) tooDeep_ = false;
}

void TriggerActionLogic::OnTriggered() {
  // By default a failed roll costs the cooldown as well. In both modes the cooldown starts before
  // the actions run, so that an event raised by one of them meets the new cooldown.
  if (!resetCooldwonOnAction) CharacterCooldownLogic::OnTriggered();
  if (!UtilEx::TestRatio(accumulatedTriggerRatio_)) return;
  if (resetCooldwonOnAction) CharacterCooldownLogic::OnTriggered();
  ExecuteActions();
  ShowTag();
  ++triggeredTimes_;
  ++triggeredTimesClearOnFinish_;
  const int32_t limit = timesFromData_.value_or(maxTriggerTimes);
  // With a limit of 3, the third successful trigger removes the effect. Nested triggers are
  // counted before the outer one, so the count can already be past the limit here. The actions may
  // also have made the fighter disappear.
  if (limit > 0 && triggeredTimes_ >= limit && character) character->RemoveStatusEffect(statusEffect->name);
  // Announces the first successful trigger since the start; later ones stay silent.
  if (assistChainID > 0 && triggeredTimesClearOnFinish_ == 1) {
    core::Messenger::Broadcast(MessengerEvents::ON_ASSIST_CHAIN_TRIGGERED, assistChainID);
  }
}

void TriggerActionLogic::ExecuteActions() {
  // Copy what the actions need: an action may raise another event, which replaces `conArgs_`.
  const engine::Ref<FightableCharacter> target = conArgs_.target;
  // The attack of the maker is read at the time of the trigger, and is 0 if the maker no longer
  // exists.
  const ActionArgs args{.damage = conArgs_.damage,
                        .actualDamage = conArgs_.actualDamage,
                        .attackerAttack = conArgs_.attackerAttack,
                        .makerAttack = maker ? maker->attack() : 0,
                        .buffName = conArgs_.buffName};
  for (const auto& action : actions) {
    // Both references are resolved again for each action, since an earlier action may have removed
    // one of the fighters.
    if (action) action->HandleExecute(character.Get(), target.Get(), args);
  }
}

void TriggerActionLogic::ShowTag() {
  // Runs after the actions, so the fighter may be gone. Effects without a row in the data table
  // show no tag.
  if (!effectData() || !character) return;
  const auto* const show = StatusEffectDataManager::GetStatusEffectShowData(statusEffect->name);
  if (show && show->visOnBuffTag) character->OnBuffTagTriggered(*show);
}

}  // namespace battle
