/*
 * Keeps `Instance` on the newest settings object that still exists and answers lookups in the
 * settings. Creating an object puts it at the end of a shared list and fills its hit data from the
 * provider objects; destroying it takes it off the list and hands `Instance` to the last one left.
 * The hit getters share one search by weapon type, and their pointers lead to what creation filled
 * in.
 */
#include "battle/data/GameGlobalSettings.h"

#include "core/MathHelper.h"
#include "engine/SceneObject.h"

namespace battle {

void GameGlobalSettings::OnCreated() {
  all_.emplace_back(this);
  Instance = this;
  for (WeaponHitOptions::WeaponOption& weapon : weaponHitOptions.hitOptions) {
    WeaponHitOptions::HitOption& option = weapon.option;
    CharacterUtils::SetupHitOnInfo(option.hitOnInfo, option.hitOnEffectProvider.Get());
    CharacterUtils::SetupHitOnInfo(option.hitOnInfoOnParried, option.hitOnEffectOnParriedProvider.Get());
  }
}

void GameGlobalSettings::OnDestroyed() {
  // Must come before the next line, or `back()` could still be the object being destroyed. If the
  // second of two goes, the first takes over again; if the first goes, the second stays.
  std::erase(all_, engine::Ref(this));
  Instance = all_.empty() ? nullptr : all_.back();
}

GameGlobalSettings::WeaponHitOptions::HitOption* GameGlobalSettings::FindHitOption(WeaponType weaponType) {
  // The first match wins. The pointer leads into the vector, so resizing `hitOptions` invalidates
  // it.
  for (WeaponHitOptions::WeaponOption& weapon : weaponHitOptions.hitOptions) {
    if (weapon.weaponType == weaponType) return &weapon.option;
  }
  return nullptr;
}
HitOnInfo* GameGlobalSettings::GetHitOnInfo(WeaponType weaponType) {
  WeaponHitOptions::HitOption* const option = FindHitOption(weaponType);
  return option ? &option->hitOnInfo : nullptr;
}
HitOnInfo* GameGlobalSettings::GetHitOnInfoOnParried(WeaponType weaponType) {
  WeaponHitOptions::HitOption* const option = FindHitOption(weaponType);
  return option ? &option->hitOnInfoOnParried : nullptr;
}

const GameGlobalSettings::EquipFlowLighting::FlowLightingArgs* GameGlobalSettings::GetEquipFlowLighting(
    int32_t starLevel) const {
  for (const EquipFlowLighting& lighting : equipFlowLightings) {
    if (lighting.starLevel == starLevel) return &lighting.flowLightingArgs;
  }
  return nullptr;
}

bool GameGlobalSettings::CanTriggerStateTextDialogue(const std::string& /*stateName*/) const {
  // The state name plays no part: the same probability holds for each state.
  return Lockstep::Math::MathHelper::TestRatio(characterOptions.stateDialogueTextTriggerProbability);
}

LFloat GameGlobalSettings::CharacterOptions::WeightFactor::Of(CharacterWeight weight) const {
  switch (weight) {
    case CharacterWeight::Min:
      return min;
    case CharacterWeight::Med:
      return med;
    case CharacterWeight::Max:
      return max;
    default:
      return LFloat::zero;
  }
}
LFloat GameGlobalSettings::GetWeightFlinchFactor(CharacterWeight weight) const {
  return characterOptions.weightFlinchFactor.Of(weight);
}
LFloat GameGlobalSettings::GetWeightFloatFactor(CharacterWeight weight) const {
  return characterOptions.weightFloatFactor.Of(weight);
}

}  // namespace battle
