/*
 * Looks for combinations of settings that cancel themselves out, and reports them all as warnings,
 * since the content still loads and runs with them. CheckStatusEffects and CheckProjectiles judge
 * one tree of objects from its own fields. CheckLogics needs the whole content, as it has to know
 * every list of logics before it can say that a logic is in none.
 */
#include "authoring/EffectCheck.h"

#include <algorithm>
#include <set>

#include "battle/combat/projectiles/ProjectileCurveState.h"
#include "battle/combat/projectiles/ProjectileStatusEffectState.h"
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
  // The types are joined by "or", so a logic counts once even if it matches several of them.
  const auto isOne = [](const auto& logic) { return (engine::As<Logics>(logic.Get()) || ...); };
  if (std::ranges::count_if(effect.subLogics, isOne) > 1)
    content.Warn(effect,
                 "of several logics that enhance the fighter in the same way, only the last one counts",
                 "subLogics");
}

}  // namespace

void CheckStatusEffects(const engine::SceneObject& root, packer::Content& content) {
  // The types of one call share a count: one EnhancementLogic and one AlterAttributeLogic make
  // two, which is reported. Each call counts afresh, so a logic whose bonus replaces another's has
  // to be named in the same call as that one.
  for (const auto* const effect : root.GetComponentsInChildren<battle::StatusEffect>(true)) {
    CheckSingle<battle::EnhancementLogic, battle::AlterAttributeLogic>(*effect, content);
    CheckSingle<battle::BattleEnhancementLogic>(*effect, content);
    CheckSingle<battle::ExtraBuffTimeBonusLogic>(*effect, content);
  }
  for (const auto* const logic : root.GetComponentsInChildren<battle::BattleEnhancementLogic>(true)) {
    // The empty braces give the default value of the field's type, which stands for no demand.
    // This way the line needn't name the type.
    if (logic->attackDetailType != decltype(logic->attackDetailType){})
      content.Warn(*logic, "it never applies, as no hit has the details that attackDetailType asks for",
                   "attackDetailType");
  }
}

// The tests don't exclude each other, so one projectile may get several warnings, each tied to the
// field that an author would look at first.
void CheckProjectiles(const engine::SceneObject& root, packer::Content& content) {
  using Mode = battle::ProjectileState::HistoryTargetsFilterMode;
  using Move = battle::ProjectileState::MoveMode;
  using battle::LFloat;
  for (const auto* const state : root.GetComponentsInChildren<battle::ProjectileState>(true)) {
    if (state->overrideTarget && state->historyTargetsFilterMode == Mode::None)
      content.Warn(*state, "it finds no target of its own without a historyTargetsFilterMode",
                   "overrideTarget");
    if (state->moveMode == Move::ParabolicMotion && !state->parabolaInfo.IsVaild())
      content.Warn(*state, "it ends at once without a moveRange and a totalMoveTime in its parabolaInfo",
                   "moveMode");
    const bool isAttached = state->moveMode == Move::AttachToTarget || state->moveMode == Move::AttachToOwner;
    // Both have to be zero: a projectile with speed 0 and acceleration 2 picks up speed and is
    // left alone.
    const bool stands = state->speed == LFloat::zero && state->acceleration == LFloat::zero;
    // A curve moves the projectile in any mode.
    if (isAttached && stands && !engine::As<battle::ProjectileCurveState>(state))
      content.Warn(*state, "it never follows without a speed", "moveMode");
  }
  for (const auto* const area : root.GetComponentsInChildren<battle::ProjectileStatusEffectState>(true)) {
    // Taking an effect away needs both a flag and something that hits. With removeOnEnd and one
    // entry in attackInfos there is no warning; with removeOnEnd and an empty attackInfos there is
    // one, unless getEffectFromOwner is set.
    const bool mayTakeFromHits = (area->removeOnEnd || area->removeOnAway) && !area->attackInfos.empty();
    if (!area->getEffectFromOwner && !mayTakeFromHits)
      content.Warn(
          *area,
          "it never gives its effectName, at most it takes that away: set getEffectFromOwner, and for "
          "the monster's state that launches it write the effect into statusEffects of the table "
          "monsterSkill, as -1~1~Slow. Projectiles of players give effects by their hits alone",
          "effectName");
  }
}

// Takes two passes, and the first must end before the second begins, because an effect may list a
// logic of an object that is visited later. Logics are told apart by address, so a copy of a
// listed logic still counts as unlisted.
void CheckLogics(packer::Content& content) {
  std::set<const battle::BaseSubLogic*> listed;
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const effect : root.GetComponentsInChildren<battle::StatusEffect>(true)) {
      for (const auto& logic : effect->subLogics) listed.insert(logic.Get());
    }
  });
  content.ForEachObject([&](const engine::SceneObject& root) {
    for (const auto* const logic : root.GetComponentsInChildren<battle::BaseSubLogic>(true)) {
      if (!listed.contains(logic)) content.Warn(*logic, "no status effect lists it in \"subLogics\"");
    }
  });
}

}  // namespace authoring
