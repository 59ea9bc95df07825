// The status effects of a character.
#include "battle/data/StatusEffectDataManager.h"
#include "battle/fighters/Character.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/base/Log.h"

namespace battle {

// Prepares the effect that the repository holds under `effectName` and hands it to the controller.
// A character that isn't interactive or has no repository is refused silently; a missing
// controller or effect is logged.
bool Character::AddStatusEffect(const std::string& effectName, LFloat effectTime, StatusEffectData* data,
                                engine::SceneObject* maker, std::string_view triggerBuffName, BuffType type) {
  if (!interactive() || !effectRepository_) return false;
  const std::string& ownName = GetSceneObject().GetName();
  if (!statusController_) {
    engine::Log::Error("[{0}] is needed for character [{1}] for adding status effect", "StatusController",
                       ownName);
    return false;
  }
  CharacterEffect* const effect = effectRepository_->GetStatusEffect(effectName);
  if (!effect) {
    engine::Log::Error("Connot find status effect [{0}] for character [{1}]", effectName, ownName);
    return false;
  }
  OnBuffAdding(maker, effectName, effect->effectType, triggerBuffName);
  // The controller is checked again because OnBuffAdding runs in between. If it is gone by now,
  // the call counts as a success, but OnBuffAdded is not called.
  if (!statusController_) return true;
  // Zero or a negative time keeps the duration that the effect already has. The effect is changed
  // in place, so that can be the duration from an earlier call.
  if (effectTime > LFloat::zero) effect->duration = effectTime;
  effect->effectData = data;
  effect->buffType = type;
  // Must be asked before AddStatus, which can change the state it depends on: at 2 of 3
  // accumulations the answer is true, at 3 it would be false.
  const bool textAvailable = IsStatusTextAvailabled(effectName);
  if (!statusController_->AddStatus(*effect, maker, {})) return false;
  OnBuffAdded(maker, effectName, effect->effectType, triggerBuffName, textAvailable);
  return true;
}

// Stores `type` in the character's own effect, and in the row of the data table for scripts. All characters
// share the row, so it has the type of the last effect that was given.
bool Character::AddBuff(const std::string& name, int32_t level, LFloat time, BuffType type,
                        engine::SceneObject* maker, std::string_view triggerBuffName, bool loosely) {
  if (!interactive()) return false;
  if (StatusEffectData* const data = StatusEffectDataManager::GetStatusEffectData(name, level)) {
    data->assistData.buffType = type;
    // A row in the table takes precedence: its own name and time are used, and the parameter
    // `time` is ignored. `time` counts only for a loose buff without a row.
    return AddStatusEffect(data->name, data->time, data, maker, triggerBuffName, type);
  }
  if (loosely) return AddStatusEffect(name, time, nullptr, maker, triggerBuffName, type);
  engine::Log::Error("Cannot find status config: {0} - {1}", name, level);
  return false;
}

void Character::RemoveStatusEffect(std::string_view effectName, bool removeRemotely) {
  if (interactive() && statusController_) statusController_->RemoveStatus(effectName, removeRemotely);
}

void Character::RemoveAllStatusEffects() {
  if (interactive() && statusController_) statusController_->RemoveAllStatuses();
}

void Character::RemoveAllDebuffs() {
  if (interactive() && statusController_) statusController_->RemoveAllDebuffs();
}

void Character::RemoveBuffs(BuffType type) {
  if (!interactive() || !statusController_) return;
  // Effects without table data, such as those AddBuff adds loosely, stay even if their type
  // matches.
  statusController_->RemoveAllStatuses(
      [type](const CharacterEffect& effect) { return effect.effectData && effect.buffType == type; });
}

// Unlike adding and removing, this and the queries below also answer for a character that isn't
// interactive. Without a controller they behave as if there were no effects.
CharacterEffect* Character::GetStatusEffect(std::string_view effectName) const {
  return statusController_ ? statusController_->GetStatusEffect(effectName) : nullptr;
}

bool Character::ContainsDebuff() const {
  return statusController_ && statusController_->ContainsDebuff();
}

bool Character::IsBuffAvailable(std::string_view buffName) const {
  return statusController_ && statusController_->IsStatusAvailable(buffName);
}

void Character::GetAllStatusEffectNames(std::vector<std::string>& names) const {
  if (statusController_) statusController_->GetAllStatusEffectNames(names);
}

bool Character::IsStatusEffectValidInScene() const {
  return statusController_ && Battlefield::current->IsInBattleRoom();
}

// True for an effect the character doesn't have yet, or one that can still accumulate. With a
// maximum of 3, it is true at 2 and false at 3.
bool Character::IsStatusTextAvailabled(std::string_view buffName) const {
  const CharacterEffect* const effect = GetStatusEffect(buffName);
  return !effect || (effect->duplicateDealType == CharacterEffect::DuplicateDealType::Accumulate &&
                     effect->accumulatedTimes < effect->maxAccumulateTimes);
}

}  // namespace battle
