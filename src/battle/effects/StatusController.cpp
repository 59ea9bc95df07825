/*
 * Keeps the running status effects of one character and passes each tick on to them. AddStatus
 * merges a newcomer into the running effect with the same `effectTag`, or finishes that one, then
 * sets up, starts and lists the newcomer. OnFixedUpdate removes an effect once its OnUpdate
 * returns false. Effects and listeners can call back into this class, so an effect is out of
 * `statusEffects_` when its OnFinish runs, and the loops that update or finish effects go over
 * separate lists.
 */
#include "battle/effects/StatusController.h"

#include "battle/fighters/FightableCharacter.h"
#include "engine/As.h"
#include "engine/SceneObject.h"
#include "engine/base/Format.h"

namespace battle {

void StatusController::Describe(engine::TypeBuilder<StatusController>& type) {
  type.Base<StatusHolder>();
}

// ---- Add

// While an effect starts or finishes it can't start again, since only some of its logics have run.
bool StatusController::IsBetweenStates(const StatusEffect& effect) const {
  if (effect.isFinishing) return true;
  return effect.isRunning &&
         std::ranges::none_of(statusEffects_, [&](const auto& other) { return other.Get() == &effect; });
}

// Also true when Merge let the running effect take in the new one: `effect` itself then doesn't
// start and onEffectAdded stays silent. If Setup fails or the fighter dies in OnStart, a replaced
// effect is already gone.
bool StatusController::AddStatus(CharacterEffect& added, engine::SceneObject* maker,
                                 std::string_view triggerBuffName) {
  auto& effect = static_cast<StatusEffect&>(added);
  if (!effect.IsAlive() || IsBetweenStates(effect) || !effect.Validate(GetSceneObject())) return false;
  if (owner && !owner->Lives()) return false;
  const auto same = std::ranges::find_if(
      statusEffects_, [&](const auto& running) { return running && running->effectTag == effect.effectTag; });
  if (same != statusEffects_.end()) {
    if ((*same)->Merge(effect)) return true;
    // The Ref is copied out first, because erasing moves the elements of the list and Finish must
    // still reach the effect.
    const Effects replaced{*same};
    std::erase(statusEffects_, replaced.front());
    Finish(replaced);
  }
  if (!effect.Setup(GetSceneObject(), maker)) return false;
  // The new effect isn't listed while it starts, so RemoveAllStatuses can't finish it. A changed
  // generation together with `isDead` reveals this, and OnFinish is then called here. A clearing
  // that leaves the fighter alive lets the effect go on.
  const uint32_t clearings = generation_;
  effect.OnStart();
  // OnStart may have returned the fighter to its pool, or killed it, which removes all effects.
  const auto* const fighter = engine::As<FightableCharacter>(owner.Get());
  const bool diedOfIt = generation_ != clearings && fighter && fighter->isDead;
  if (diedOfIt || (owner && !owner->Lives())) {
    effect.OnFinish();
    return false;
  }
  statusEffects_.push_back(&effect);
  onEffectAdded(effect, maker, triggerBuffName);
  return true;
}

// ---- Remove

// Reports all removals before the first effect finishes. `removed` is the caller's own list, since listeners
// may add or remove others.
void StatusController::Finish(const Effects& removed) {
  for (const auto& effect : removed) {
    if (effect) onEffectRemoved(*effect, false);
  }
  for (const auto& effect : removed) {
    if (effect && effect->isRunning && !effect->isFinishing) effect->OnFinish();
  }
}

bool StatusController::RemoveStatus(std::string_view name, bool removeRemotely) {
  const auto found = std::ranges::find_if(statusEffects_,
                                          [&](const auto& effect) { return effect && effect->name == name; });
  if (found == statusEffects_.end()) return false;
  const auto effect = *found;
  if (removeRemotely && !effect->markedAsRemoveRemotely) {
    effect->markedAsRemoveRemotely = true;
    return true;
  }
  // Without `removeRemotely` the effect goes at once, marked or not. Here onEffectRemoved follows
  // OnFinish, whereas Finish reports first.
  statusEffects_.erase(found);
  effect->OnFinish();
  if (effect) onEffectRemoved(*effect, removeRemotely);
  return true;
}

void StatusController::RemoveAllStatuses() {
  // Counted even when the list is empty, since an effect that isn't listed yet may be starting,
  // and AddStatus compares this number.
  ++generation_;
  if (!statusEffects_.empty()) Finish(std::exchange(statusEffects_, {}));
}

void StatusController::RemoveAllStatuses(const std::function<bool(const CharacterEffect&)>& check) {
  Effects removed;
  // Null entries are taken out too; Finish skips them.
  std::erase_if(statusEffects_, [&](const auto& effect) {
    if (effect && !check(*effect)) return false;
    removed.push_back(effect);
    return true;
  });
  Finish(removed);
}

void StatusController::RemoveAllDebuffs() {
  RemoveAllStatuses(
      [](const CharacterEffect& effect) { return effect.effectType == StatusEffectType::Debuff; });
}

// ---- Each tick

// Skips effects that the update of another one has ended.
void StatusController::OnFixedUpdate() {
  if (statusEffects_.empty()) return;
  // A copy, so that effects can come and go during the loop. One added now gets its first OnUpdate
  // with the next call.
  updated_ = statusEffects_;
  for (const auto& effect : updated_) {
    if (effect && effect->isRunning && !effect->isFinishing && !effect->OnUpdate()) {
      RemoveStatus(effect->name, false);
    }
  }
  updated_.clear();
}

// ---- Queries

CharacterEffect* StatusController::GetStatusEffect(std::string_view name) const {
  for (const auto& effect : statusEffects_) {
    if (effect && effect->name == name) return effect.Get();
  }
  return nullptr;
}

bool StatusController::IsStatusAvailable(std::string_view name) const {
  const auto* const effect = static_cast<const StatusEffect*>(GetStatusEffect(name));
  return effect && effect->IsAnyLogicAvailable();
}

bool StatusController::ContainsDebuff() const {
  return std::ranges::any_of(statusEffects_, [](const auto& effect) {
    return effect && effect->effectType == StatusEffectType::Debuff;
  });
}

void StatusController::GetAllStatusEffectNames(std::vector<std::string>& names) const {
  for (const auto& effect : statusEffects_) {
    if (effect) names.push_back(effect->name);
  }
}

void StatusController::DumpBuffer(std::string& text) const {
  text += engine::Format("statusController:{0} ", static_cast<int32_t>(statusEffects_.size()));
  for (const auto& effect : statusEffects_) {
    if (effect) text += engine::Format("effectName:{0} ", effect->name);
  }
}

}  // namespace battle
