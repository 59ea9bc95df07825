/*
 * Tests conditions of a player for its state machine: a finished attack, a hit, AI control, battle
 * keys, an object to interact with and the rounds in its weapons. `Init` looks up the player where
 * the base class doesn't, and `Evaluate` fails without one. Some triggers also replace the change
 * of state: they pick the idle state, enter a state whose name `Evaluate` has stored, or swap the
 * weapon beforehand. `OnTaken` then uses up the hit or reports the key press.
 */
#include "battle/combat/triggers/PlayerTriggers.h"

#include "battle/combat/triggers/CompareMode.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

bool PlayerAttackEndTrigger::Evaluate(AIBehaviors& fsm) {
  // A current state of another class gives null here, and the trigger doesn't pass.
  const auto* const state = engine::As<GameObjectBaseState>(fsm.GetCurrentState());
  return PlayerBaseTrigger::Evaluate(fsm) && state && state->isFinished;
}

bool PlayerAttackEndTrigger::ChangeToTransitionState(AIBehaviors& fsm) {
  // Only a player under AI control goes to "AttackIdle"; if its state machine lacks that state,
  // the usual idle state serves here too.
  BaseState* const idle = player->aiEnabled() ? fsm.GetStateByName("AttackIdle") : nullptr;
  return fsm.ChangeActiveState(idle ? idle : player->GetIdleState(), nullptr);
}

void SpecifiedHitTrigger::Describe(engine::TypeBuilder<SpecifiedHitTrigger>& type) {
  type.Base<PlayerBaseTrigger>().Fields<&SpecifiedHitTrigger::checkState>();
}

bool SpecifiedHitTrigger::Evaluate(AIBehaviors& fsm) {
  // The hit stays recorded until `OnTaken` clears it, so a hit whose change of state isn't taken
  // can pass again. Without a `checkState` the trigger never passes by itself.
  return PlayerBaseTrigger::Evaluate(fsm) && player->injuredCharacter && checkState &&
         player->attackState == checkState->name;
}

void PlayerStatusTrigger::Describe(engine::TypeBuilder<PlayerStatusTrigger>& type) {
  type.Base<PlayerBaseTrigger>().Fields<&PlayerStatusTrigger::status>();
}

bool PlayerStatusTrigger::Evaluate(AIBehaviors& fsm) {
  if (!PlayerBaseTrigger::Evaluate(fsm)) return false;
  // A status without the flag AIEnabled asks for nothing more, so None passes whenever the base
  // test does. With the flag, the end of the battle also stops the trigger.
  return !HasAny(status, Status::AIEnabled) ||
         (player->aiEnabled() && !Battlefield::current->isBattleEnded());
}

// ---- Keys and things to use

void BattleKeyStateTrigger::Describe(engine::TypeBuilder<BattleKeyStateTrigger>& type) {
  using Self = BattleKeyStateTrigger;
  type.Base<BaseTrigger>().Fields<&Self::battleKeyType, &Self::battleKeyState>();
}

void BattleKeyStateTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  if (!player_) player_ = fsm.GetComponent<Player>();
  // The missing player is only logged; `Evaluate` then returns false on each call.
  if (!player_) engine::Log::Info("{0} is only available to {1}.", GetType().GetName(), "Player");
}

bool BattleKeyStateTrigger::Evaluate(AIBehaviors&) {
  return player_ && player_->GetSceneObject().IsActiveInHierarchy() &&
         player_->GetInputManager().IsBattkeKeyInState(battleKeyType, battleKeyState);
}

// `OnCastSkill` takes an attack that follows the player's own skill for a part of that skill.
void BattleKeyStateTrigger::OnTaken() {
  const bool isPressed = battleKeyType == BattleKeyType::Attack && battleKeyState != BattleKeyState::KeyNone;
  // An attack key configured with KeyNone isn't a press, and a press that led to a state of
  // another kind isn't reported as an attack.
  if (isPressed && KindOf(player_->GetCurrentState()) == StateKind::Attack)
    player_->GetInputManager().GetAttackPress().OnAttack();
}

void PlayerInteractTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  if (!player_) player_ = fsm.GetComponent<Player>();
}

bool PlayerInteractTrigger::Evaluate(AIBehaviors&) {
  Interactive* const object = player_ ? player_->GetCurrentInteractiveObject().Get() : nullptr;
  // The object itself decides whether it is ready for this player, before the keys are read.
  if (!object || !object->IsReadyToInteract(*player_) || !GameGlobalSettings::Instance) return false;
  const InputManager& input = player_->GetInputManager();
  // A tap during a blow is already released when the player can act.
  const bool wasTapped =
      input.IsBattleKeyUp(BattleKeyType::Attack) && input.GetAttackPress().AttacksOnRelease();
  if (!wasTapped && !input.IsAttackHeld()) return false;
  using Info = GameGlobalSettings::CharacterOptions::InteractStateInfo;
  const auto& infos = GameGlobalSettings::Instance->characterOptions.interactStateInfos;
  const auto found = std::ranges::find(infos, object->ClassName(), &Info::objectTypeName);
  // The name is kept for `ChangeToTransitionState`. An object type without an entry, or an entry
  // without a state name, leaves it empty and the trigger fails.
  interStateName_ = found == infos.end() ? std::string() : found->playerStateName;
  return !interStateName_.empty();
}

bool PlayerInteractTrigger::ChangeToTransitionState(AIBehaviors& fsm) {
  // Relies on the name that the last passing `Evaluate` has stored.
  return fsm.ChangeActiveStateByName(interStateName_, nullptr);
}

// ---- Ammunition

void AmmoCountTrigger::Describe(engine::TypeBuilder<AmmoCountTrigger>& type) {
  using Self = AmmoCountTrigger;
  type.Base<BaseTrigger>()
      .Fields<&Self::checkMode, &Self::compareMode, &Self::ammoCount, &Self::switchWeaponProbability>();
}

void AmmoCountTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  if (!player_) player_ = fsm.GetComponent<Player>();
}

bool AmmoCountTrigger::Evaluate(AIBehaviors&) {
  if (!player_) return false;
  const Weapon* const second = player_->customization() ? player_->customization()->GetWeapon(1) : nullptr;
  // A weapon that `checkMode` leaves out counts as passed, so CheckAny needs both to pass. With
  // Equal and `ammoCount` 0, a current weapon with 0 rounds and a second with 5 pass
  // CheckCurrentWeapon but fail CheckAny.
  const bool first = checkMode == CheckMode::CheckSecondaryWeapon || Compare(player_->weapon.Get());
  const bool other = checkMode == CheckMode::CheckCurrentWeapon || Compare(second);
  if (!first || !other) return false;
  // A sub-trigger is tested last, and isn't called for the change.
  if (parentTrigger) TrySwitchWeapon();
  return true;
}

// Changes the weapon first, as that enters the new weapon's idle state.
bool AmmoCountTrigger::ChangeToTransitionState(AIBehaviors& fsm) {
  // An inverted trigger passes when the ammunition test fails, so there is no reason to swap then.
  // Nor is the weapon swapped for a state that can't be entered.
  if (!invertResult && (!transitionState || transitionState->CanSwitchToState())) TrySwitchWeapon();
  return BaseTrigger::ChangeToTransitionState(fsm);
}

bool AmmoCountTrigger::Compare(const Weapon* weapon) const {
  // Serves as the upper limit of the two Between modes: `ammoCount` 3 with BetweenInclusive
  // accepts 3 to 10 rounds. The other modes compare with `ammoCount` alone.
  constexpr int32_t kUpperBound = 10;
  // A missing weapon fails the test in each mode, even when `ammoCount` is 0.
  return weapon && Matches(compareMode, weapon->ammo, ammoCount, kUpperBound);
}

void AmmoCountTrigger::TrySwitchWeapon() {
  // Probability zero must leave here, as a drawn 0 would pass the `<=` below.
  if (checkMode != CheckMode::CheckSecondaryWeapon || switchWeaponProbability == LFloat::zero) return;
  // The draw comes before the look at the weapon, so whether a number is drawn depends on the
  // settings alone. With a probability of 0.25, a drawn 0.2 swaps and 0.3 doesn't.
  const LFloat drawn = UtilEx::RandomRange(LFloat::zero, LFloat::one);
  const Weapon* const weapon = player_->weapon.Get();
  if (drawn <= switchWeaponProbability && weapon && !weapon->CanBranchAttack() && !weapon->hasInfiniteAmmo) {
    Battlefield::current->ChangeWeapon(player_->playerID());
  }
}

}  // namespace battle
