/*
 * Decides from a player's keys, the current animation frame and the equipped weapon which state
 * comes next. `Evaluate` tries skill, running attack, attack, run and idle in that order; a step
 * answers Next to hand on, Chosen after filling `changeToSkill_`, or Ended to stop the search.
 * `ChangeToTransitionState` then enters the state, preferring `firstState_` if an attack has set
 * it. A key release that is used up while sub-triggers exist is only noted in `endedTap_`, and
 * `OnSubTriggersTested` clears the key once they have passed.
 */
#include "battle/combat/triggers/SkillTrigger.h"

#include "battle/combat/AttackStateEx.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/LocalControls.h"
#include "engine/As.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {
namespace {

bool IsIn(const AIBehaviors& fsm, std::string_view stateName) {
  return fsm.GetCurrentState() && fsm.GetCurrentState()->name == stateName;
}

// Scripts set the key, and may have set an invalid one.
BattleKeyType GetCastingKey() {
  const auto& keys = SkillDataManager::SKILL_KEYS;
  // Only the first key counts. An empty list or a key outside the range from Attack up to but not
  // including KeyCount gives None.
  const bool isKnown =
      !keys.empty() && keys.front() >= BattleKeyType::Attack && keys.front() < BattleKeyType::KeyCount;
  return isKnown ? keys.front() : BattleKeyType::None;
}

}  // namespace

void DescribeType(engine::TypeBuilder<SkillTrigger::AttackStateID>& type) {
  type.Name("GameConsts.AttackStateID");
}

void SkillTrigger::FrameScope::Describe(engine::TypeBuilder<FrameScope>& type) {
  using Self = FrameScope;
  type.Fields<&Self::minFrame, &Self::maxFrame, &Self::minTime, &Self::useTime>()
      .InertFields<&Self::maxTime, &Self::transitionState>();
}

void SkillTrigger::SkillTransform::Describe(engine::TypeBuilder<SkillTransform>& type) {
  type.Fields<&SkillTransform::fromSkillID, &SkillTransform::toSkillID>();
}

void SkillTrigger::Describe(engine::TypeBuilder<SkillTrigger>& type) {
  using Self = SkillTrigger;
  type.Base<PlayerBaseTrigger>();
  type.Fields<&Self::idleFrames, &Self::runFrames, &Self::attackFrames, &Self::skillFrames,
              &Self::runAttackFrames, &Self::attackState, &Self::limitedSkillMask, &Self::transitionMask,
              &Self::skillTransfroms, &Self::attackTransitionState>()
      .InertFields<&Self::dodgeFrames, &Self::furySkillFrames, &Self::assitSkillFrames, &Self::heavyFrames,
                   &Self::fireFrames>();
}

void SkillTrigger::Init(AIBehaviors& fsm) {
  PlayerBaseTrigger::Init(fsm);
  // The next state is found anew in each evaluation, so a fixed one is dropped here, even when
  // there is no player.
  transitionState = firstState_ = nullptr;
  if (!player) return;
  if (!ReadOwnAttack()) return;
  // `true` skips the reading of attack data, which `ReadOwnAttack` has just done, and sets only
  // the state names.
  CheckWeaponSkills(true);
  checkStep_ = 0;
  checkCanAttackStep_ = 0;
  for (Frames* const frames : {&idleFrames, &dodgeFrames, &runFrames, &skillFrames, &furySkillFrames,
                               &assitSkillFrames, &runAttackFrames, &heavyFrames, &fireFrames}) {
    ResetFrames(*frames, true);
  }
  // Attack windows start closed; `TryAttack` opens them by the current frame before it checks
  // them.
  ResetFrames(attackFrames, false);
}

// ---- The choice

bool SkillTrigger::Evaluate(AIBehaviors& fsm) {
  // These three describe a single evaluation. A leftover `firstState_` would send a later skill
  // into the attack's state, and a leftover `endedTap_` would hide a new release.
  firstState_ = nullptr;
  attacks_ = false;
  endedTap_.reset();
  if (!PlayerBaseTrigger::Evaluate(fsm) || !Battlefield::current->IsInBattleRoom() ||
      !player->IsValidPlayer() || player->locked || player->isDead) {
    return false;
  }
  // A choice can still fail here because of its cooldown or the mask.
  hasChosen_ = TryGetChangeToSkill(fsm) == Choice::Chosen && IsSkillCastable(changeToSkill_);
  // An ended tap also passes, although nothing was chosen, so that the sub-triggers are tested and
  // can decide whether the key is cleared. `OnSubTriggersTested` then returns false and no state
  // changes.
  return hasChosen_ || endedTap_;
}

bool SkillTrigger::OnSubTriggersTested(bool passed) {
  // When the sub-triggers fail, the release isn't cleared here.
  if (!passed) return false;
  if (endedTap_) player->GetInputManager().OnBattleKeyLocal(*endedTap_, BattleKeyState::KeyNone);
  return hasChosen_;
}

// `AttackStateEx` doesn't report each attack: its state may be named like a skill, or be of another class. A
// charge isn't the attack yet.
void SkillTrigger::OnTaken() {
  if (attacks_ && KindOf(player->GetCurrentState()) != StateKind::Storage)
    player->GetInputManager().GetAttackPress().OnAttack();
}

void SkillTrigger::EndTap(BattleKeyType key) {
  InputManager& input = player->GetInputManager();
  // Without sub-triggers nothing can veto the trigger any more, so the release is cleared at once.
  if (subTriggers.empty()) return input.OnBattleKeyLocal(key, BattleKeyState::KeyNone);
  endedTap_ = key;
  input.LeaveTap(key);
}

SkillTrigger::Choice SkillTrigger::TryGetChangeToSkill(AIBehaviors& fsm) {
  // A player under AI control isn't steered by keys, so the search ends before any key is read or
  // cleared.
  if (player->aiEnabled()) return Choice::Ended;
  const int32_t frame = GetCurrentAnmFrame(fsm);
  Choice choice = TrySkill(frame);
  if (choice == Choice::Next) choice = TryRunAttack(fsm, frame);
  if (choice == Choice::Next) choice = TryAttack(fsm, frame);
  if (choice == Choice::Next) choice = TryRun(fsm, frame);
  if (choice == Choice::Next) choice = TryIdle(fsm, frame);
  return choice;
}

// A skill key released outside `skillFrames` stays in state KeyUp: the skill is cast once they are reached.
SkillTrigger::Choice SkillTrigger::TrySkill(int32_t frame) {
  const BattleKeyType key = GetCastingKey();
  if (!HasAny(transitionMask, TransitionMask::Skill) || !player->GetInputManager().IsBattleKeyUp(key)) {
    return Choice::Next;
  }
  checkStep_ = 1;
  // `changeToSkill_` is filled with the skill of slot 0 and then replaced if `skillTransfroms`
  // names its ID. If either step finds no data, the skill is unknown.
  const bool known = SkillDataManager::GetEquippedSkillData(0, player->playerData, changeToSkill_, true) &&
                     TransfromSkill(changeToSkill_);
  // Leave the key to another trigger of the state, or to the next state.
  if (known && !IsInMask(changeToSkill_)) return Choice::Next;
  // Ended, not Next: while the skill waits for its window, no attack, run or idle may be chosen
  // over it. A skill with `forceCast` ignores the windows.
  if (known && !changeToSkill_.forceCast && !CheckFrames(skillFrames, frame)) {
    player->GetInputManager().AwaitTap(key);
    return Choice::Ended;
  }
  // An unknown skill uses up the release too; otherwise the same key would be tried again in each
  // evaluation.
  EndTap(key);
  return known ? Choice::Chosen : Choice::Ended;
}

SkillTrigger::Choice SkillTrigger::TryRunAttack(const AIBehaviors& fsm, int32_t frame) {
  if (!HasAny(transitionMask, TransitionMask::RunAttack)) return Choice::Next;
  checkStep_ = 2;
  if (!IsIn(fsm, runStateName)) return Choice::Next;
  checkStep_ = 3;
  bool keyUp = false;
  // A false result needs no `EndTap` here, as `CheckCanAttack` has then dealt with the release
  // itself.
  if (!CheckCanAttack(keyUp)) return Choice::Next;
  checkStep_ = 4;
  TriggerAttackFrames(runAttackFrames, frame);
  const bool open = CheckFrames(runAttackFrames, frame);
  // The release is used up even if the window is closed or the attack cools down, so it can't
  // start an attack later.
  if (keyUp) EndTap(BattleKeyType::Attack);
  if (!open || IsCoolingDown(fsm, runAttackSkillData)) return Choice::Next;
  checkStep_ = 5;
  changeToSkill_.CopyFrom(runAttackSkillData);
  // May be null; `EnterStateOf` then goes by the state name in `changeToSkill_`.
  firstState_ = GetAttackTransitionState();
  attacks_ = true;
  return Choice::Chosen;
}

SkillTrigger::Choice SkillTrigger::TryAttack(AIBehaviors& fsm, int32_t frame) {
  if (!HasAny(transitionMask, TransitionMask::Attack)) return Choice::Next;
  auto* const current = engine::As<AnimationBasedState>(fsm.GetCurrentState());
  // The loop must be asked for again in each evaluation. Clearing the flag before the keys are
  // read ends the loop once the attack key no longer allows an attack.
  if (current) current->loopState = false;
  checkStep_ = 6;
  bool keyUp = false;
  if (!CheckCanAttack(keyUp)) return Choice::Next;
  checkStep_ = 7;
  TriggerAttackFrames(attackFrames, frame);
  const bool open = CheckFrames(attackFrames, frame);
  if (keyUp) EndTap(BattleKeyType::Attack);
  // A looping attack may continue whatever its cooldown.
  auto* const attack = engine::As<AnimationBasedState>(fsm.GetStateByName(attackSkillData.stateName));
  // Only the attack that is already running can go on, and only if it loops without a change of
  // state.
  const bool goesOn = attack && attack == current && attack->allowLoop && !attack->loopChangeState;
  if (!open || (!goesOn && IsCoolingDown(fsm, attackSkillData))) return Choice::Next;
  checkStep_ = 8;
  changeToSkill_.CopyFrom(attackSkillData);
  firstState_ = GetAttackTransitionState();
  attacks_ = true;
  if (!goesOn) return Choice::Chosen;
  attack->loopState = true;
  attack->DoLoop(fsm);
  // The state repeats itself through `DoLoop`, so the search ends without a choice; Chosen would
  // enter the same state again.
  return Choice::Ended;
}

// While an attack cools down, the evaluation goes on to running and standing: a player who holds the attack
// key can still run and stop.
bool SkillTrigger::IsCoolingDown(const AIBehaviors& fsm, const SkillInitiativeData& attack) const {
  const BaseState* const first = GetAttackTransitionState();
  // Follows the order of `EnterStateOf`: if the preferred state is available, the cooldown of the
  // named one doesn't matter.
  if (first && first->Available()) return false;
  const BaseState* const named = fsm.GetStateByName(attack.stateName);
  // A state that doesn't exist isn't cooling down. The attack is then chosen, and `EnterStateOf`
  // logs the missing name.
  return named && !named->Available();
}

SkillTrigger::Choice SkillTrigger::TryRun(const AIBehaviors& fsm, int32_t frame) {
  if (!HasAny(transitionMask, TransitionMask::Run) || !CheckFrames(runFrames, frame)) return Choice::Next;
  checkStep_ = 9;
  if (!player->GetInputManager().IsBattleKeyDown(BattleKeyType::Move)) return Choice::Next;
  checkStep_ = 10;
  // The player already runs, so the run isn't entered again. Idle needn't be tried, as the Move
  // key is down.
  if (IsIn(fsm, runStateName)) return Choice::Ended;
  checkStep_ = 11;
  Choose(runStateName);
  return Choice::Chosen;
}

SkillTrigger::Choice SkillTrigger::TryIdle(const AIBehaviors& fsm, int32_t frame) {
  if (!HasAny(transitionMask, TransitionMask::Idle) || !CheckFrames(idleFrames, frame)) return Choice::Ended;
  checkStep_ = 12;
  // Idle is chosen only from the run state, so other states aren't cut short when the Move key is
  // released.
  if (!IsIn(fsm, runStateName)) return Choice::Ended;
  checkStep_ = 13;
  if (!player->GetInputManager().IsBattleKeyUp(BattleKeyType::Move)) return Choice::Ended;
  checkStep_ = 14;
  Choose(idleStateName);
  return Choice::Chosen;
}

void SkillTrigger::Choose(const std::string& stateName) {
  // The reset removes the skill ID and other data of an earlier choice, which `IsSkillCastable`
  // would otherwise test for the run or idle state.
  changeToSkill_.Reset();
  changeToSkill_.stateName = stateName;
}

// ---- The attack key

bool SkillTrigger::CheckCanAttack(bool& keyUp) {
  const InputManager& input = player->GetInputManager();
  const bool down = input.IsAttackHeld();
  // With sub-triggers a used release is only noted in `endedTap_`. The second test keeps
  // `TryAttack` from using again the release that `TryRunAttack` has just ended.
  keyUp = input.IsBattleKeyUp(BattleKeyType::Attack) && endedTap_ != BattleKeyType::Attack;
  if (!down && !keyUp) return false;
  // The weapon may have changed since the last evaluation, so the attack data is read again before
  // its charge type and ammunition cost are used.
  CheckWeaponSkills(false);
  const bool isPlain = attackSkillData.storagePowerType == StoragePowerType::None;
  // For `DumpBuffer` only: 1 is a held charging attack, 2 a held plain one, 3 a released plain one
  // and 4 a released charging one.
  checkCanAttackStep_ = down ? (isPlain ? 2 : 1) : (isPlain ? 3 : 4);
  if (keyUp && !CanAttackOnRelease()) {
    EndTap(BattleKeyType::Attack);
    return false;
  }
  const Weapon* const weapon = player->weapon.Get();
  // An attack that charges begins when the key is released.
  bool allowed = keyUp || isPlain;
  // An attack that costs no ammunition begins at once, even a charging one whose key is still
  // held. One that costs a round is refused while held and, with ammunition left, allowed on
  // release.
  if (weapon && attackSkillData.ammoCost == 0) {
    allowed = true;
  } else if (weapon) {
    const bool hasAmmo = weapon->HasAmmo();
    // The release of a plain attack doesn't warn: its press has.
    if (!hasAmmo && (down || !isPlain) && player->isSelf() && LocalControls::current &&
        KindOf(player->GetCurrentState()) != StateKind::Attack) {
      LocalControls::current->AmmoShark();
    }
    allowed = allowed && hasAmmo;
  }
  // A refused release is used up; a refused press stays, so a held key is tested again in the next
  // evaluation.
  if (keyUp && !allowed) EndTap(BattleKeyType::Attack);
  return allowed;
}

// Usually the press has begun the attack. The release does if the press has come during a blow or the like,
// or if the weapon's attack can be charged.
bool SkillTrigger::CanAttackOnRelease() const {
  const InputManager& input = player->GetInputManager();
  const int32_t charge = attackSkillData.storagePowerType;
  // A plain attack depends only on how its press was recorded; the weapon and the stored charge
  // matter only for the charging types below.
  if (charge == StoragePowerType::None) return input.GetAttackPress().AttacksOnRelease();
  const Weapon* const weapon = player->weapon.Get();
  const bool hasOther = weapon && weapon->weaponData && weapon->weaponData->attackIDs.size() > 1;
  // The type Always needs no more than this. Other charging types also need a weapon with at least
  // two attacks and a stored charge of exactly zero.
  return input.GetAttackPress().ShootsOnRelease() &&
         (charge == StoragePowerType::Always || (hasOther && input.StorageValue() == LFloat::zero));
}

void SkillTrigger::CheckWeaponSkills(bool isInit) {
  // A mount counts as unarmed, so it keeps its own attack and the default state names.
  const EquipObj* const equipment = player->isMount ? nullptr : player->equipObj.Get();
  if (!isInit) ResetAttackSkillData(equipment);
  const AIDetail* const own = equipment ? equipment->aiDetail.get() : nullptr;
  // `IsIn` and `Choose` use these names, so a weapon with its own run state changes both the test
  // for running and the state entered. An empty name falls back to the default.
  runStateName = own && !own->runStateName.empty() ? own->runStateName : "Run";
  idleStateName = own && !own->idleStateName.empty() ? own->idleStateName : "Idle";
}

BaseState* SkillTrigger::GetAttackTransitionState() const {
  return player->fsm()->FindNamesake(attackTransitionState.Get());
}

// Reads the attack without a weapon. Returns false if the player has none.
bool SkillTrigger::ReadOwnAttack() {
  const auto index = static_cast<int32_t>(attackState);
  // For a player that isn't valid, `attackSkillData` is left as it is and the result is still
  // true, so `Init` goes on.
  if (player->IsValidPlayer() &&
      !SkillDataManager::GetAttackSkillData(index, player->playerData, attackSkillData, true)) {
    attackSkillData.Reset();
    return false;
  }
  // A missing running attack is only reset. It doesn't count as a failure, as the player can still
  // attack standing.
  if (!SkillDataManager::GetRunAttackSkillData(index, player->playerData, runAttackSkillData, false))
    runAttackSkillData.Reset();
  return true;
}

void SkillTrigger::ResetAttackSkillData(const EquipObj* equipment) {
  const BaseState* const first = equipment ? GetAttackTransitionState() : nullptr;
  // If the preferred state is itself an attack, its data replaces the weapon's, and the running
  // attack becomes the same one. The early return keeps the weapon's data from overwriting it.
  if (first && KindOf(first) == StateKind::Attack) {
    SkillDataManager::GetSkillInitiativeData(first->name, player->playerData, attackSkillData);
    runAttackSkillData.CopyFrom(attackSkillData);
    return;
  }
  // The last attack may have been that of a weapon that scripts have taken away since.
  if (!equipment || !equipment->attackSkillData) ReadOwnAttack();
  if (!equipment) return;
  // Copied last, so the weapon's data wins over the player's own. A weapon that brings only a
  // running attack is thus combined with the player's own standing attack.
  if (equipment->attackSkillData) attackSkillData.CopyFrom(*equipment->attackSkillData);
  if (equipment->runAttackSkillData) runAttackSkillData.CopyFrom(*equipment->runAttackSkillData);
}

// ---- Skills

bool SkillTrigger::IsSkillCastable(const SkillInitiativeData& data) const {
  const auto* const cooldown = player->cooldown.GetSkillCooldownDataBySkillID(data.skillID);
  // A skill without a cooldown entry counts as ready.
  return (!cooldown || cooldown->IsCastable()) && IsInMask(data);
}

bool SkillTrigger::IsInMask(const SkillInitiativeData& data) const {
  const auto mask = static_cast<SkillMask>(static_cast<int32_t>(data.skillMask));
  // One shared bit is enough: a limit of 6 admits a skill with mask 2 but not one with mask 1.
  // None admits them all.
  return limitedSkillMask == SkillMask::None || HasAny(mask, limitedSkillMask);
}

bool SkillTrigger::TransfromSkill(SkillInitiativeData& skill) const {
  // The first matching entry counts, and its result isn't looked up again: with 10 to 20 and 20 to
  // 30, skill 10 becomes 20. A skill without an entry stays unchanged and succeeds.
  const auto found = std::ranges::find(skillTransfroms, skill.skillID, &SkillTransform::fromSkillID);
  return found == skillTransfroms.end() ||
         SkillDataManager::GetSkillInitiativeData(found->toSkillID, skill.level, skill);
}

bool SkillTrigger::IsOwnSkill(const SkillInitiativeData& data) const {
  SkillInitiativeData own;
  // The equipped skill is transformed here as `TrySkill` does it. Without that, a skill 10 cast as
  // 20 wouldn't be recognized as the player's own.
  return data.IsValid() && SkillDataManager::GetEquippedSkillData(0, player->playerData, own, false) &&
         TransfromSkill(own) && own.skillID == data.skillID;
}

bool SkillTrigger::ChangeToTransitionState(AIBehaviors& fsm, const SkillInitiativeData& data) {
  // Fetched before the change, since afterwards the current state is a different one and
  // `leavesAim` must be cleared on the state that was left.
  const engine::Ref<AttackStateEx> attack(engine::As<AttackStateEx>(fsm.GetCurrentState()));
  const bool isSkill = IsOwnSkill(data);
  // Set this first: attack states call the mount as they are entered.
  const bool before = std::exchange(player->usesOwnSkill, isSkill);
  // True only for the duration of the change, and only if it leads to the player's own skill.
  if (attack) attack->leavesAim = isSkill;
  const bool isTaken = EnterStateOf(fsm, data);
  if (attack) attack->leavesAim = false;
  // A failed change leaves the player in its old state, so the old value has to come back.
  if (!isTaken) player->usesOwnSkill = before;
  return isTaken;
}

bool SkillTrigger::EnterStateOf(AIBehaviors& fsm, const SkillInitiativeData& data) {
  // Taken and cleared in one step, so the preferred state serves for one change only.
  const auto first = std::exchange(firstState_, {});
  // The result of this change is final: if it fails, the named state isn't tried.
  if (first && first->Available()) return fsm.ChangeActiveState(first.Get(), nullptr);
  BaseState* const state = fsm.GetStateByName(data.stateName);
  if (!state) {
    engine::Log::Error("Cannot find skill state [{0}] for [{1}]", data.stateName,
                       fsm.GetSceneObject().GetName());
  }
  return state && state->Available() && fsm.ChangeActiveState(state, nullptr);
}

// ---- Windows

bool SkillTrigger::CheckFrames(const Frames& frames, int32_t frame) {
  // No windows at all means no restriction. A window from 5 to 12 includes both ends, and one from
  // 5 with `maxFrame` 0 stays open from frame 5 on. Windows with `useTime` never open here.
  return frames.empty() || std::ranges::any_of(frames, [&](const FrameScope& scope) {
           return scope.triggered && !scope.useTime && scope.minFrame <= frame &&
                  (scope.maxFrame <= 0 || frame <= scope.maxFrame);
         });
}

void SkillTrigger::TriggerAttackFrames(Frames& frames, int32_t frame) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  const int32_t offset = settings ? settings->playerOptions.attackTriggerFrameOffset : 0;
  // Worked out anew on each call, so a window closes again when a new animation restarts the
  // frames. With `minFrame` 10 and an offset of 3, it is triggered from frame 13. A negative
  // offset opens nothing early, as `CheckFrames` still asks for `minFrame`.
  for (FrameScope& scope : frames) scope.triggered = scope.minFrame + offset <= frame;
}

void SkillTrigger::ResetFrames(Frames& frames, bool triggered) {
  for (FrameScope& scope : frames) scope.triggered = triggered;
}

void SkillTrigger::DumpBuffer(std::string& text) const {
  // The steps tell how far the last search came, such as 11 for a chosen run. Only `Init` resets
  // them, so an evaluation that reaches no step shows the value of an earlier one.
  PlayerBaseTrigger::DumpBuffer(text);
  text +=
      engine::Format("checkStep {0} checkCanAttackStep {1} attackSkillData {2} runAttackSkillData {3} ",
                     checkStep_, checkCanAttackStep_, attackSkillData.skillID, runAttackSkillData.skillID);
}

}  // namespace battle
