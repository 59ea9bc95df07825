/*
 * Adds the fighter's side to a stacked, timed effect: immunity, dependence on other effects, bonus
 * time, visual effects and sounds. Validate has to come first, as it finds the `character_` that
 * later methods use; without a fighter, the checks and bonuses fall away. OnStart picks and plays
 * the visual effect, changes in the number of stacks swap the tag, and OnFinish ends or lets go of
 * what was played.
 */
#include "battle/effects/StatusEffectEx.h"

#include "battle/data/GameGlobalSettings.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

namespace {

// Views the caller's own object as a list of one, without a copy.
std::span<BaseFX> AsSpan(BaseFX& fx) {
  return {&fx, 1};
}
std::span<BaseAudioInfo> AsSpan(BaseAudioInfo& audio) {
  return {&audio, 1};
}

}  // namespace

void StatusEffectEx::StatusFX::Describe(engine::TypeBuilder<StatusFX>& type) {
  type.Base<BaseFX>().Fields<&StatusFX::keepOnEnd>();
}

void StatusEffectEx::StatusAudio::Describe(engine::TypeBuilder<StatusAudio>& type) {
  type.Base<BaseAudioInfo>().Fields<&StatusAudio::keepOnEnd>();
}

void StatusEffectEx::ClassifiedFX::Describe(engine::TypeBuilder<ClassifiedFX>& type) {
  type.Fields<&ClassifiedFX::fxClass, &ClassifiedFX::fx>();
}

void StatusEffectEx::Describe(engine::TypeBuilder<StatusEffectEx>& type) {
  using Self = StatusEffectEx;
  type.In("StatusEffectNameSpace").Base<StatusEffect>();
  type.Fields<&Self::repulsiveStatusEffects, &Self::dependentStatusEffects, &Self::statusFX,
              &Self::classifiedFXs, &Self::statusAudio, &Self::enableAccumulatedTag,
              &Self::accumulatedTagFX>()
      .InertFields<&Self::isStageRandomEffect>();
}

bool StatusEffectEx::Validate(engine::SceneObject& carrier) {
  if (!StatusEffect::Validate(carrier)) return false;
  // A new effect needs this even if it is merged and doesn't start, since Merge may ask it for
  // GetAdjustedDuration.
  character_ = carrier.GetComponent<FightableCharacter>();
  return !character_ || (!character_->TestImmune(*this) &&
                         !character_->TestAdditionalStatusEffectImmnue(name) && CheckDependencies());
}

bool StatusEffectEx::CheckDependencies() const {
  return dependentStatusEffects.empty() || !character_ ||
         std::ranges::any_of(dependentStatusEffects, [&](const std::string& effect) {
           return character_->ContainsStatusEffect(effect);
         });
}

LFloat StatusEffectEx::GetAdjustedDuration() const {
  if (!character_) return duration;
  // The bonuses multiply: 10 seconds with 0.2 and 0.5 give 10 * 1.2 * 1.5 = 18. A single bonus of
  // -1.5 would give -5, which becomes 0.
  const LFloat bySkill = duration * (LFloat::one + character_->GetBuffTimeBonus(name));
  const LFloat byEffects = bySkill * (LFloat::one + character_->GetExtraBuffTimeBonus(name));
  return std::max(LFloat::zero, byEffects);
}

// ---- Start, update, finish

void StatusEffectEx::OnStart() {
  StatusEffect::OnStart();
  if (character_) {
    for (const std::string& effect : repulsiveStatusEffects) {
      if (effect != name) character_->RemoveStatusEffect(effect);
    }
  }
  // A fighter with an empty `fxClass` gets `statusFX`, even if an entry has an empty class too.
  const auto byClass = std::ranges::find_if(classifiedFXs, [&](const ClassifiedFX& entry) {
    return character_ && !character_->fxClass.empty() && entry.fxClass == character_->fxClass;
  });
  // Kept as a copy, so that OnFinish stops what this start played, whichever entry it came from.
  currentFX_ = byClass == classifiedFXs.end() ? statusFX : byClass->fx;
  Play(currentFX_);
  if (character_) character_->PlayHeadFXOfBuff(name);
  if (owner) StateComponent::PlayAudio(*owner, AsSpan(statusAudio));
}

bool StatusEffectEx::OnUpdate() {
  return StatusEffect::OnUpdate() && CheckDependencies();
}

void StatusEffectEx::OnFinish() {
  StatusEffect::OnFinish();
  if (character_) character_->StopHeadFXOfBuff(name);
  Stop(currentFX_, false);
  Stop(accumulatedTagFX, false);
  if (!statusAudio.keepOnEnd || LockstepManager::IsCatchingUp())
    StateComponent::StopAudio(AsSpan(statusAudio));
  // Lets go of the sound even if it plays on, so that the next run begins without the old source.
  statusAudio.isPlaying = false;
  statusAudio.audioSource = nullptr;
}

// ---- Stacks

void StatusEffectEx::OnAccumulate() {
  // The base call comes first because RefreshTag reads the new `accumulatedTimes`.
  StatusEffect::OnAccumulate();
  RefreshTag();
}

void StatusEffectEx::OnAccumulationDecrease() {
  StatusEffect::OnAccumulationDecrease();
  RefreshTag();
}

void StatusEffectEx::RefreshTag() {
  if (!enableAccumulatedTag || !GameGlobalSettings::Instance) return;
  // Even a tag with `keepOnEnd` has to go here, or the old number would stay beside the new one.
  Stop(accumulatedTagFX, true);
  const auto& names = GameGlobalSettings::Instance->characterOptions.accumulatedTagFXNames;
  // An `accumulatedTimes` of 1 shows the first name; with three names, 4 shows no tag. At 0 the
  // index wraps round to a huge value, which the next test catches.
  const auto index = static_cast<size_t>(accumulatedTimes - 1);
  if (accumulatedTimes < 1 || index >= names.size()) return;
  accumulatedTagFX.stateFXName = names[index];
  Play(accumulatedTagFX);
}

// ---- Visual effects

void StatusEffectEx::Play(StatusFX& fx) {
  if (owner && fx.IsValid()) StateComponent::PlayFX(*owner, AsSpan(fx));
}

void StatusEffectEx::Stop(StatusFX& fx, bool evenKept) {
  // While missed frames run, nothing is kept: the effects of all missed statuses would go on together.
  if (!fx.keepOnEnd || evenKept || LockstepManager::IsCatchingUp()) StateComponent::StopFX(AsSpan(fx));
  // The link is dropped even when the visual effect is kept and plays on.
  fx.isPlaying = false;
  fx.run = nullptr;
}

}  // namespace battle
