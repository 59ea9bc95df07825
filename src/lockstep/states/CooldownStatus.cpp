/*
 * Keeps one countdown for each skill that was set up. Casting sets the remaining time to the full
 * cooldown, adjusted by the player's bonus, and `OnFixedUpdate` reduces it by one tick, scaled by
 * the recovery bonus, until the skill is castable. `Init` empties the list, so skills must be set
 * up after it.
 */
#include "lockstep/states/CooldownStatus.h"

#include <algorithm>

#include "lockstep/loop/Tick.h"

namespace battle {

void CooldownStatus::SkillCooldownData::ResetCDTime(const PlayerTraits* player) {
  cdTime = maxCDTime;
  if (!cdAdjustable || !player) return;
  // Calculate in float on purpose: fixed point may give a slightly different cooldown.
  const LFloat factor = std::max(0.0f, (LFloat::one - player->cdTimeBonus()).ToFloat());
  // With a maximum of 10 seconds, a bonus of 0.25 gives 7.5. A bonus of 1 or more gives 0, so the
  // skill is castable again at once.
  cdTime = maxCDTime * factor;
}

void CooldownStatus::SkillCooldownData::OnUpdate(const PlayerTraits* player, LFloat dt) {
  if (cdTime <= LFloat::zero) return;
  // A malus of 100% or more halts the countdown, but never lengthens the remaining time.
  const LFloat bonus = player ? player->skillCDRecEnh() : LFloat::zero;
  // A bonus of 0.5 takes off 1.5 times `dt`. The last step may end below zero, which `IsCastable`
  // accepts.
  cdTime -= dt * std::max(LFloat::zero, LFloat::one + bonus);
}

CooldownStatus::CooldownStatus() {
  skillDatas_.reserve(8);
}

void CooldownStatus::Init(const PlayerTraits* player) {
  player_ = player;
  skillDatas_.clear();
}

void CooldownStatus::Reset() {
  for (SkillCooldownData& data : skillDatas_) data.ResetCDTime(player_);
}

void CooldownStatus::SetupSkillCoolDownData(const SkillCooldown& skill) {
  // Adding may move the list's storage, so pointers from `GetSkillCooldownDataBySkillID` must not
  // be kept across this call.
  skillDatas_.push_back({skill.skillID, skill.skillLevel, LFloat::zero, skill.cdTime, skill.cdAdjustable});
}

void CooldownStatus::OnFixedUpdate() {
  for (SkillCooldownData& data : skillDatas_) data.OnUpdate(player_, kTick);
}

void CooldownStatus::OnCastSkill(int32_t skillID) {
  if (SkillCooldownData* const data = GetSkillCooldownDataBySkillID(skillID)) data->ResetCDTime(player_);
}

void CooldownStatus::ClearSkillCDTime(int32_t skillID) {
  if (SkillCooldownData* const data = GetSkillCooldownDataBySkillID(skillID)) data->ClearCDTime();
}

void CooldownStatus::ClearAllSkillCD() {
  for (SkillCooldownData& data : skillDatas_) data.ClearCDTime();
}

const CooldownStatus::SkillCooldownData* CooldownStatus::GetSkillCooldownDataBySkillID(
    int32_t skillID) const {
  // If an ID was set up twice, the first entry is found.
  const auto found = std::ranges::find(skillDatas_, skillID, &SkillCooldownData::skillID);
  return found == skillDatas_.end() ? nullptr : &*found;
}
CooldownStatus::SkillCooldownData* CooldownStatus::GetSkillCooldownDataBySkillID(int32_t skillID) {
  return const_cast<SkillCooldownData*>(std::as_const(*this).GetSkillCooldownDataBySkillID(skillID));
}

}  // namespace battle
