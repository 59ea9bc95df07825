#include "authoring/EffectCheck.h"

#include <algorithm>

#include "battle/combat/projectiles/ProjectileState.h"
#include "battle/effects/AddOnLogics.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/StatusEffect.h"
#include "engine/As.h"

namespace authoring {
namespace {

// Warns of several logics of these types: a fighter keeps only one of their bonuses under the name of
// the status effect.
template <class... Logics>
void CheckSingle(const battle::StatusEffect& effect, packer::Content& content) {
  const auto isOne = [](const auto& logic) { return (engine::As<Logics>(logic.Get()) || ...); };
  if (std::ranges::count_if(effect.subLogics, isOne) > 1)
    content.Warn(effect,
                 "of several logics that enhance the fighter in the same way, only the last one counts",
                 "subLogics");
}

}  // namespace

void CheckStatusEffects(const engine::SceneObject& root, packer::Content& content) {
  for (const auto* const effect : root.GetComponentsInChildren<battle::StatusEffect>(true)) {
    CheckSingle<battle::EnhancementLogic, battle::AlterAttributeLogic>(*effect, content);
    CheckSingle<battle::BattleEnhancementLogic>(*effect, content);
    CheckSingle<battle::ExtraBuffTimeBonusLogic>(*effect, content);
  }
  for (const auto* const logic : root.GetComponentsInChildren<battle::BattleEnhancementLogic>(true)) {
    if (logic->attackDetailType != decltype(logic->attackDetailType){})
      content.Warn(*logic, "it never applies, as no hit has the details that attackDetailType asks for",
                   "attackDetailType");
  }
}

void CheckProjectiles(const engine::SceneObject& root, packer::Content& content) {
  using Mode = battle::ProjectileState::HistoryTargetsFilterMode;
  for (const auto* const state : root.GetComponentsInChildren<battle::ProjectileState>(true)) {
    if (state->overrideTarget && state->historyTargetsFilterMode == Mode::None)
      content.Warn(*state, "it finds no target of its own without a historyTargetsFilterMode",
                   "overrideTarget");
  }
}

}  // namespace authoring
