#include "authoring/EffectCheck.h"

#include <algorithm>

#include "battle/combat/projectiles/ProjectileState.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/StatusEffect.h"
#include "engine/As.h"

namespace authoring {
namespace {

// A fighter keeps one enhancement of each type under the name of the status effect.
template <class Logic>
void CheckSingle(const battle::StatusEffect& effect, packer::Content& content) {
  const auto isOne = [](const auto& logic) { return engine::As<Logic>(logic.Get()) != nullptr; };
  if (std::ranges::count_if(effect.subLogics, isOne) > 1)
    content.Warn(effect,
                 engine::Format("of several logics of the type \"{0}\" only the last one counts",
                                engine::TypeOf<Logic>().GetName()),
                 "subLogics");
}

}  // namespace

void CheckStatusEffects(const engine::SceneObject& root, packer::Content& content) {
  for (const auto* const effect : root.GetComponentsInChildren<battle::StatusEffect>(true)) {
    CheckSingle<battle::EnhancementLogic>(*effect, content);
    CheckSingle<battle::BattleEnhancementLogic>(*effect, content);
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
