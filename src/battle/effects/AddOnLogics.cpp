#include "battle/effects/AddOnLogics.h"

#include "battle/data/StatusEffectDataManager.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "lockstep/loop/Tick.h"

namespace battle {

// ---- On hits

void AttackAddOnEffects::OnStart() {
  if (effectData()) ratioFromData_ = effectData()->triggerRatio;
  Listen(character->onAttacking, &AttackAddOnEffects::OnAttacking);
}

void AttackAddOnEffects::OnFinish() {
  if (character) StopListening(character->onAttacking, &AttackAddOnEffects::OnAttacking);
}

bool AttackAddOnEffects::IsAvailable() const {
  return CharacterBaseLogic::IsAvailable() && condition.Check(*character, nullptr);
}

void AttackAddOnEffects::OnAttacking(const FightContext& context) {
  // An earlier listener of the same hit may have ended the effect.
  if (!character || !statusEffect->isRunning || !condition.Check(*character, nullptr)) return;
  const engine::Ref<FightableCharacter> defender = context.character;
  if (context.attackType != attackType || !defender) return;
  if (!UtilEx::TestRatio(ratioFromData_.value_or(triggerRatio)) || addOnEffects.empty()) return;
  const auto give = [&](const std::string& name) {
    if (defender && character) defender->AddStatusEffect(name, &character->GetSceneObject());
  };
  if (option == Option::AllEffects) {
    for (const std::string& name : addOnEffects) give(name);
    return;
  }
  const int32_t index = UtilEx::RandomRange(0, static_cast<int32_t>(addOnEffects.size()) - 1);
  give(addOnEffects[static_cast<size_t>(index)]);
}

// ---- By a timer

void BuffTimerLogic::OnStart() {
  addedData_ =
      effectName.empty() ? nullptr : StatusEffectDataManager::GetStatusEffectData(effectName, effectLevel);
  timeHold = addedData_ ? addedData_->time : LFloat::zero;
  timeBy = time;
  intervalCopy = interval;
}

bool BuffTimerLogic::OnUpdate() {
  if (!addedData_) return true;
  if (timeBy > LFloat::zero) {
    timeBy -= kTick;
    if (timeBy > LFloat::zero) return true;
    character->AddBuff(effectName, effectLevel, LFloat::zero, BuffType::None, nullptr, {}, false);
    // The new effect may have ended this one.
    if (!addedData_) return true;
    --intervalCopy;
    timeHold = contains ? addedData_->time : LFloat::zero;
    if (contains) return true;
  } else if (timeHold > LFloat::zero) {
    timeHold -= kTick;
    if (timeHold > LFloat::zero) return true;
  }
  if (intervalCopy > 0) timeBy = time;
  return true;
}

void BuffTimerLogic::OnFinish() {
  timeBy = timeHold = LFloat::zero;
  addedData_ = nullptr;
}

// ---- Longer

ExtraBuffTimeBonusLogic::Bonuses ExtraBuffTimeBonusLogic::BonusesOf(const StatusEffectData* data) const {
  return data ? data->extraBuffTimeBonus : Bonuses(extraBuffTimeBonus.begin(), extraBuffTimeBonus.end());
}

void ExtraBuffTimeBonusLogic::OnStart() {
  initTimeBonus = BonusesOf(effectData());
  character->RegisterExtraBuffTimeBonusRef(statusEffect->name, initTimeBonus);
}

void ExtraBuffTimeBonusLogic::Add(const StatusEffectData* data, LFloat sign) {
  for (const TimeBonusBuffData& added : BonusesOf(data)) {
    for (TimeBonusBuffData& bonus : initTimeBonus) {
      if (bonus.buffName == added.buffName) bonus.bonus += added.bonus * sign;
    }
  }
  character->RegisterExtraBuffTimeBonusRef(statusEffect->name, initTimeBonus);
}

void ExtraBuffTimeBonusLogic::OnFinish() {
  if (character) character->UnregisterExtraBuffTimeBonusRef(statusEffect->name);
}

// ---- Description

void DescribeType(engine::TypeBuilder<AttackAddOnEffects::Option>& type) {
  using O = AttackAddOnEffects::Option;
  type.Name("AttackAddOnEffects.Option").Enumerator("RandomEffect", O::RandomEffect);
  type.Enumerator("AllEffects", O::AllEffects);
}

void AttackAddOnEffects::Describe(engine::TypeBuilder<AttackAddOnEffects>& type) {
  using Self = AttackAddOnEffects;
  type.Name("StatusEffectNameSpace.AttackAddOnEffects").Base<CharacterBaseLogic>();
  type.Field("condition", &Self::condition).Field("attackType", &Self::attackType);
  type.Field("triggerRatio", &Self::triggerRatio).Field("option", &Self::option);
  type.Field("addOnEffects", &Self::addOnEffects);
}

void BuffTimerLogic::Describe(engine::TypeBuilder<BuffTimerLogic>& type) {
  using Self = BuffTimerLogic;
  type.Name("StatusEffectNameSpace.BuffTimerLogic").Base<CharacterBaseLogic>().Field("time", &Self::time);
  type.Field("effectName", &Self::effectName).Field("effectLevel", &Self::effectLevel);
  type.Field("interval", &Self::interval).Field("contains", &Self::contains);
}

void ExtraBuffTimeBonusLogic::TimeBonus::Describe(engine::TypeBuilder<TimeBonus>& type) {
  type.Name("TimeBonusBuffData").Field("buffName", &TimeBonus::buffName).Field("bonus", &TimeBonus::bonus);
}

void ExtraBuffTimeBonusLogic::Describe(engine::TypeBuilder<ExtraBuffTimeBonusLogic>& type) {
  type.Name("StatusEffectNameSpace.ExtraBuffTimeBonusLogic").Base<CharacterBaseLogic>();
  type.Field("extraBuffTimeBonus", &ExtraBuffTimeBonusLogic::extraBuffTimeBonus);
}

}  // namespace battle
