// The part of a status effect that runs actions when something happens to the fighter with the effect, such
// as a hit. Conditions, a cooldown and a probability may limit this.
#pragma once

#include "battle/effects/BaseSubLogic.h"
#include "battle/effects/LogicActionBase.h"
#include "battle/effects/LogicConditionBase.h"
#include "lockstep/states/Expiry.h"

namespace battle {

class CharacterCooldownLogic : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<CharacterCooldownLogic>& type);

  LFloat logicCooldownTime = LFloat::one;  // seconds
  bool startWithCooldown = false;

  void OnStart() override;
  void OnFinish() override {}
  bool IsAvailable() const override { return CharacterBaseLogic::IsAvailable() && IsCooldownFinished(); }

  void ResetCooldown();
  bool IsCooldownFinished() const;

 protected:
  CharacterCooldownLogic() = default;
  virtual void OnTriggered() { ResetCooldown(); }

 private:
  std::optional<LFloat> cooldownFromData_;
  Expiry cooldown_;
};

class TriggerActionLogic final : public CharacterCooldownLogic {
 public:
  static void Describe(engine::TypeBuilder<TriggerActionLogic>& type);

  // True: the cooldown starts only if the actions run, not if the chance fails.
  bool resetCooldwonOnAction = false;
  LFloat triggerRatio = LFloat::one;
  int32_t maxTriggerTimes = 0;  // the effect ends after so many triggers; 0 for no limit
  bool triggerOnStart = false;
  bool triggerOnAvailable = false;  // also triggers without an event, in each tick that the cooldown allows
  bool triggerOnFinished = false;
  bool ignoreTriggerRatioOfConfig = false;
  int32_t assistChainID = 0;
  LogicConditions conditions;
  std::vector<engine::Ref<LogicActionBase>> actions;

  void OnCreated() override;
  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override;
  void OnAccumulate(const StatusEffectData* data) override { accumulatedTriggerRatio_ += RatioOf(data); }
  void OnAccumulationDecrease(const StatusEffectData* data) override {
    accumulatedTriggerRatio_ -= RatioOf(data);
  }

 protected:
  void OnTriggered() override;

 private:
  // How deep triggers may cause further triggers, so that no loop is endless. Content needs far less.
  static constexpr int32_t kMaxDepth = 64;

  LFloat RatioOf(const StatusEffectData* data) const;
  void ListenAll(bool listen);
  template <class Event, class... A>
  void ListenTo(BattleEventFlag flag, Event& event, void (TriggerActionLogic::*handler)(A...), bool listen);
  ConditionArgs& Begin(BattleEventFlag eventType);
  void CheckTrigger();
  void ExecuteActions();
  void ShowTag();

  void OnHPChanged(ChangeStatus changeStatus, int32_t hpChange);
  void OnSPChanged(ChangeStatus status) { OnChanged(BattleEventFlag::OnSPChanged, status); }
  void OnTPChanged(ChangeStatus status) { OnChanged(BattleEventFlag::OnTPChanged, status); }
  void OnFuryChanged(ChangeStatus status) { OnChanged(BattleEventFlag::OnFuryChanged, status); }
  void OnAttacking(const FightContext& context) { OnFight(BattleEventFlag::OnAttacking, context); }
  void OnAssistAttacking(const FightContext& context) {
    OnFight(BattleEventFlag::OnAssistAttacking, context);
  }
  void OnAttacked(const FightContext& context) { OnFight(BattleEventFlag::OnAttacked, context); }
  void OnDamaged(const FightContext& context) { OnFight(BattleEventFlag::OnDamaged, context); }
  void OnParried(const FightContext& context) { OnFight(BattleEventFlag::OnParried, context); }
  void OnBuffAdded(FightableCharacter* giver, const std::string& buffName, StatusEffectType type) {
    OnBuff(BattleEventFlag::OnBuffAdded, giver, buffName, type);
  }
  void OnAddingBuff(FightableCharacter* receiver, const std::string& buffName, StatusEffectType type) {
    OnBuff(BattleEventFlag::OnAddingBuff, receiver, buffName, type);
  }
  void OnNewState(const std::string& stateName, WeaponType weaponType, StateFlag type,
                  const std::string& prevStateName);
  void OnAttackingBuff(const FightContext& context, const std::string& buffName, StatusEffectType type);
  void OnReceivePuppetGenerated() { OnPlain(BattleEventFlag::OnPuppetGanerated); }
  void OnEnterGrass() { OnPlain(BattleEventFlag::OnEnterGrass); }
  void OnExitGrass() { OnPlain(BattleEventFlag::OnExitGrass); }
  void OnGetWeapon() { OnPlain(BattleEventFlag::OnGetWeapon); }
  void OnEffectFinished() { OnPlain(BattleEventFlag::None); }

  void OnChanged(BattleEventFlag event, ChangeStatus changeStatus);
  void OnFight(BattleEventFlag event, const FightContext& context);
  void OnBuff(BattleEventFlag event, FightableCharacter* other, const std::string& buffName,
              StatusEffectType type);
  void OnPlain(BattleEventFlag event);

  BattleEventFlag listeningBattleEvents_ = BattleEventFlag::None;
  ConditionArgs conArgs_;  // data of the latest event; nested triggers overwrite it
  std::optional<LFloat> ratioFromData_;
  std::optional<int32_t> timesFromData_;
  LFloat accumulatedTriggerRatio_;  // probability that an event triggers the actions; sum over all stacks
  int32_t triggeredTimes_ = 0;
  int32_t triggeredTimesClearOnFinish_ = 0;
  bool isOn_ = false;
  int32_t depth_ = 0;
  bool tooDeep_ = false;  // kMaxDepth was reached; no trigger runs until the outermost one has returned
};

}  // namespace battle
