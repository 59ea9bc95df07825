/*
 * Applies control over a fighter when a status effect starts and takes it back when the effect
 * finishes. Stun and freeze work through the fighter's state machine, to which they add transition
 * rules marked with their effect; the others set flags, names or an opponent on the character.
 * Each OnFinish has to undo what its OnStart did, and checks the character first because it may be
 * gone by then.
 */
#include "battle/effects/ControlLogics.h"

#include "battle/data/StatusEffectData.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "engine/As.h"

namespace battle {

namespace {

using Rules = std::vector<AIBehaviors::TransitionRule>;

void AddRules(AIBehaviors* machine, const StatusEffect* effect, const Rules& rules) {
  if (!machine) return;
  // Takes each rule by value, since the configured rules must stay without an effect. The mark
  // tells this effect's rules apart from equal ones that another effect added.
  for (auto rule : rules) {
    rule.effect = effect;
    machine->transitionRules.push_back(std::move(rule));
  }
}

// Removes each rule once, so that equal rules of the effect's other logics stay.
void RemoveRules(AIBehaviors* machine, const StatusEffect* effect, const Rules& rules) {
  if (!machine) return;
  // The copy needs the same mark that AddRules set, or the comparison wouldn't find the stored
  // rule. A rule that is no longer there is skipped.
  for (auto rule : rules) {
    rule.effect = effect;
    const auto found = std::ranges::find(machine->transitionRules, rule);
    if (found != machine->transitionRules.end()) machine->transitionRules.erase(found);
  }
}

}  // namespace

void StunLogic::Describe(engine::TypeBuilder<StunLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&StunLogic::stunState, &StunLogic::transitionRules>();
}

void FreezeLogic::Describe(engine::TypeBuilder<FreezeLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&FreezeLogic::nextState, &FreezeLogic::transitionRules>();
}

void InvisibilityLogic::Describe(engine::TypeBuilder<InvisibilityLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
}

void ImmnueBuffsLogic::Describe(engine::TypeBuilder<ImmnueBuffsLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&ImmnueBuffsLogic::immnueBuffs>();
}

void OverrideInvincibleLogic::Describe(engine::TypeBuilder<OverrideInvincibleLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&OverrideInvincibleLogic::invincibleStatus>();
}

void LockMakerAsOpponentLogic::Describe(engine::TypeBuilder<LockMakerAsOpponentLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
}

void CharacterStatusLogic::Describe(engine::TypeBuilder<CharacterStatusLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&CharacterStatusLogic::statusMask>();
}

// ---- States

void StunLogic::OnStart() {
  // Set before the check below, so that it also applies to fighters without a state machine.
  character->buffChangeMove = -LFloat::one;
  if (!fsm) return;
  // Enter the state before the rules are added, because they could forbid this very change.
  fsm->ChangeActiveStateByName(stunState, nullptr);
  AddRules(fsm.Get(), statusEffect.Get(), transitionRules);
}

void StunLogic::OnFinish() {
  if (character) character->buffChangeMove = LFloat::zero;
  // Needs no check here, as RemoveRules returns at once without a state machine.
  RemoveRules(fsm.Get(), statusEffect.Get(), transitionRules);
}

void FreezeLogic::OnStart() {
  // Lock first: a fighter who walks then enters "Idle", which the rules may forbid.
  character->LockCharacter(true);
  AddRules(fsm.Get(), statusEffect.Get(), transitionRules);
}

void FreezeLogic::OnFinish() {
  // Remove the rules first: a bot changes its state as soon as it is unlocked.
  RemoveRules(fsm.Get(), statusEffect.Get(), transitionRules);
  if (character) character->LockCharacter(false);
  // Comes after the removal of the rules and the unlocking, either of which could otherwise block
  // the change. A dead fighter isn't moved on to `nextState`.
  if (fsm && !nextState.empty() && character && !character->isDead) {
    fsm->ChangeActiveStateByName(nextState, nullptr);
  }
}

// ---- Sight

void InvisibilityLogic::OnStart() {
  auto* const player = engine::As<Player>(character.Get());
  if (!player) return;
  player->cloaking = true;
  // Friends of the local team get the alpha of CloakAlpha, so they can still make out the player;
  // for others it is 0.
  player->stealth.StartCloak(FactionManager::IsSelfTeamFriend(*player) ? PlayerStealth::CloakAlpha() : 0);
}

void InvisibilityLogic::OnFinish() {
  auto* const player = engine::As<Player>(character.Get());
  if (!player) return;
  // The player stays cloaked while another logic of this kind is found, so the first effect to end
  // doesn't reveal a player whom a second one still hides.
  player->cloaking = FindOther<InvisibilityLogic>() != nullptr;
  player->stealth.Refresh();
}

// ---- Protection

void ImmnueBuffsLogic::OnStart() {
  // Copied once and kept in a member, so that OnFinish removes the same names that were added
  // here.
  if (!names_) names_ = immnueBuffs;
  if (effectData() && !effectData()->extraImmnueBuffs.empty()) {
    const auto& fromData = effectData()->extraImmnueBuffs;
    names_->resize(std::max(names_->size(), fromData.size()));
    // A data list that is too short repeats its last name: three slots filled from A and B become
    // A, B, B. A longer list has already enlarged `names_`. No configured name survives if the
    // data has any.
    for (size_t i = 0; i < names_->size(); ++i) (*names_)[i] = fromData[std::min(i, fromData.size() - 1)];
  }
  for (const std::string& name : *names_) {
    // Empty names are skipped here and in OnFinish alike, which keeps additions and removals in
    // pairs.
    if (!name.empty()) character->AddExtraImmnueBuff(name);
  }
}

void ImmnueBuffsLogic::OnFinish() {
  if (!character || !names_) return;
  for (const std::string& name : *names_) {
    if (!name.empty()) character->RemoveExtraImmnueBuff(name);
  }
}

bool OverrideInvincibleLogic::OnUpdate() {
  // Repeated on each update, so the override is set again if something else has changed the status
  // meanwhile.
  character->OverrideInvincibleStatus(invincibleStatus);
  return true;
}

void OverrideInvincibleLogic::OnFinish() {
  if (character) character->RestoreInvinbleStatus();
}

// ---- Locked opponent and status flags

void LockMakerAsOpponentLogic::OnFinish() {
  if (character) character->lockedOpponent(nullptr);
}

void CharacterStatusLogic::OnFinish() {
  if (character) character->RemoveStatus(statusMask);
}

}  // namespace battle
