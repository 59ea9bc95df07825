/*
 * Holds three logics that start and stop with their status effect. The first listens to its
 * fighter's hits and, if a chance test succeeds, gives effects to the defender. The second counts
 * down in OnUpdate and adds a buff to its own fighter whenever the countdown ends. The third sums
 * duration bonuses over the stacks and registers them with the fighter under the effect's name.
 * Giving an effect can end the logic that gives it, so the first two check their state again
 * afterwards.
 */
#include "battle/effects/AddOnLogics.h"

#include "battle/data/StatusEffectDataManager.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void AttackAddOnEffects::Describe(engine::TypeBuilder<AttackAddOnEffects>& type) {
  using Self = AttackAddOnEffects;
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&Self::condition, &Self::attackType, &Self::triggerRatio, &Self::option, &Self::addOnEffects>();
}

void BuffTimerLogic::Describe(engine::TypeBuilder<BuffTimerLogic>& type) {
  using Self = BuffTimerLogic;
  type.In("StatusEffectNameSpace")
      .Base<CharacterBaseLogic>()
      .Fields<&Self::time, &Self::effectName, &Self::effectLevel, &Self::interval, &Self::contains>();
}

void ExtraBuffTimeBonusLogic::TimeBonus::Describe(engine::TypeBuilder<TimeBonus>& type) {
  type.Name("TimeBonusBuffData").Fields<&TimeBonus::buffName, &TimeBonus::bonus>();
}

void ExtraBuffTimeBonusLogic::Describe(engine::TypeBuilder<ExtraBuffTimeBonusLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&ExtraBuffTimeBonusLogic::extraBuffTimeBonus>();
}

// ---- On hits

void AttackAddOnEffects::OnStart() {
  // Read once at the start: this ratio then takes the place of the `triggerRatio` field. The field
  // counts only if the effect has no data.
  if (effectData()) ratioFromData_ = effectData()->triggerRatio;
  Listen(character->onAttacking, &AttackAddOnEffects::OnAttacking);
}

void AttackAddOnEffects::OnFinish() {
  if (character) StopListening(character->onAttacking, &AttackAddOnEffects::OnAttacking);
}

bool AttackAddOnEffects::IsAvailable() const {
  // The base check must come first, since the condition dereferences `character`.
  return CharacterBaseLogic::IsAvailable() && condition.Check(*character, nullptr);
}

void AttackAddOnEffects::OnAttacking(const FightContext& context) {
  // An earlier listener of the same hit may have ended the effect.
  if (!character || !statusEffect->isRunning || !condition.Check(*character, nullptr)) return;
  const engine::Ref<FightableCharacter> defender = context.character.Get();
  if (context.attackType != attackType || !defender) return;
  // The chance is tested before the list is checked. Swapping the two could change how many random
  // numbers are drawn, and with them later results.
  if (!UtilEx::TestRatio(ratioFromData_.value_or(triggerRatio)) || addOnEffects.empty()) return;
  // Checks both fighters for every name, since an effect given just before may have removed one of
  // them.
  const auto give = [&](const std::string& name) {
    if (defender && character) defender->AddStatusEffect(name, &character->GetSceneObject());
  };
  if (option == Option::AllEffects) {
    for (const std::string& name : addOnEffects) give(name);
    return;
  }
  // The list isn't empty here, so the upper bound is at least 0; three names give the bounds 0 and
  // 2.
  const int32_t index = UtilEx::RandomRange(0, static_cast<int32_t>(addOnEffects.size()) - 1);
  give(addOnEffects[static_cast<size_t>(index)]);
}

// ---- By a timer

void BuffTimerLogic::OnStart() {
  // Without data for the named effect, OnUpdate does nothing at all.
  addedData_ =
      effectName.empty() ? nullptr : StatusEffectDataManager::GetStatusEffectData(effectName, effectLevel);
  timeHold_ = addedData_ ? addedData_->time : LFloat::zero;
  timeBy_ = time;
  intervalCopy_ = interval;
}

// Takes turns between two countdowns. With `time` 3 and `interval` 2, the buff is given after 3
// and 6 seconds. If `contains` is set and the buff lasts 5 seconds, `timeHold_` runs between them,
// so the second one comes after about 11 seconds. The result is always true, so this logic never
// reports that it is done.
bool BuffTimerLogic::OnUpdate() {
  if (!addedData_) return true;
  if (timeBy_ > LFloat::zero) {
    timeBy_ -= kTick;
    if (timeBy_ > LFloat::zero) return true;
    character->AddBuff(effectName, effectLevel, LFloat::zero, BuffType::None, nullptr, {}, false);
    // The new effect may have ended this one.
    if (!addedData_) return true;
    --intervalCopy_;
    timeHold_ = contains ? addedData_->time : LFloat::zero;
    if (contains) return true;
  } else if (timeHold_ > LFloat::zero) {
    timeHold_ -= kTick;
    if (timeHold_ > LFloat::zero) return true;
  }
  if (intervalCopy_ > 0) timeBy_ = time;
  return true;
}

// Clearing `addedData_` also tells an OnUpdate that is still inside AddBuff that the effect is
// over.
void BuffTimerLogic::OnFinish() {
  timeBy_ = timeHold_ = LFloat::zero;
  addedData_ = nullptr;
}

// ---- Longer durations

ExtraBuffTimeBonusLogic::Bonuses ExtraBuffTimeBonusLogic::BonusesOf(const StatusEffectData* data) const {
  // The data's list replaces the designer's list completely, even if it is empty.
  return data ? data->extraBuffTimeBonus : Bonuses(extraBuffTimeBonus.begin(), extraBuffTimeBonus.end());
}

void ExtraBuffTimeBonusLogic::OnStart() {
  initTimeBonus_ = BonusesOf(effectData());
  character->RegisterExtraBuffTimeBonusRef(statusEffect->name, initTimeBonus_);
}

// Changes only bonuses whose name was there at the start; other names in `data` are ignored. A
// bonus of 2 becomes 4 when a stack with 2 is added, and 2 again when that stack goes.
void ExtraBuffTimeBonusLogic::Add(const StatusEffectData* data, LFloat sign) {
  for (const TimeBonusBuffData& added : BonusesOf(data)) {
    for (TimeBonusBuffData& bonus : initTimeBonus_) {
      if (bonus.buffName == added.buffName) bonus.bonus += added.bonus * sign;
    }
  }
  character->RegisterExtraBuffTimeBonusRef(statusEffect->name, initTimeBonus_);
}

void ExtraBuffTimeBonusLogic::OnFinish() {
  if (character) character->UnregisterExtraBuffTimeBonusRef(statusEffect->name);
}

}  // namespace battle
