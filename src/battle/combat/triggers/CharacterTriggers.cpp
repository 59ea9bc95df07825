/*
 * Implements triggers that either compare a character's present values or remember an event until
 * they are evaluated. Value triggers read HP, SP, status or follower count afresh at each test.
 * `CharacterCommandTrigger` and `FightingTrigger` subscribe in `Init` and set a flag in their
 * handlers, which `Evaluate` then reads. `OnTaken` holds what must happen only when the trigger's
 * state is really entered, such as spending SP.
 */
#include "battle/combat/triggers/CharacterTriggers.h"

#include "battle/data/AttackInfo.h"
#include "core/FixedPointFields.h"
#include "engine/base/Log.h"

namespace battle {

// ---- Values

void CharacterHPTrigger::Describe(engine::TypeBuilder<CharacterHPTrigger>& type) {
  using Self = CharacterHPTrigger;
  type.Base<CharacterBaseTrigger>()
      .Fields<&Self::value, &Self::valueAsPercentage, &Self::compareType, &Self::triggerOnce>();
}

void CharacterHPTrigger::Init(AIBehaviors& fsm) {
  CharacterBaseTrigger::Init(fsm);
  if (triggerOnce && fightableCharacter) {
    // Needed only for `triggerOnce`: as a listener the trigger gets `OnReset`, which clears
    // `isTaken_` and lets it pass again.
    fightableCharacter->RegisterCharacterListener(PartRef<ICharactertListener>(*this));
  }
}

LFloat CharacterHPTrigger::GetTarget() const {
  // As a part of the full HP, a `value` of 0.5 with 300 HP gives 150. The product is made a whole
  // number because HP is whole, so `Equals` can match. Callers must have checked
  // `fightableCharacter`.
  return valueAsPercentage ? LFloat((value * LFloat(fightableCharacter->maxHP())).ToInt()) : value;
}

bool CharacterHPTrigger::Evaluate(AIBehaviors&) {
  // `isTaken_` is set by `OnTaken`, not here, so a test that passes without its state being
  // entered doesn't use up the single chance.
  if (!fightableCharacter || (triggerOnce && isTaken_)) return false;
  const LFloat current(fightableCharacter->curHP());
  const LFloat target = GetTarget();
  return compareType == CompareType::LessThan              ? current < target
         : compareType == CompareType::LessThanOrEquals    ? current <= target
         : compareType == CompareType::GreaterThan         ? current > target
         : compareType == CompareType::GreaterThanOrEquals ? current >= target
                                                           : current == target;
}

void CharacterHPTrigger::Dump(engine::JsonObject& json) {
  CharacterBaseTrigger::Dump(json);
  json.Set("value", value.RawValue());
  if (!fightableCharacter) return;
  json.Set("tarVal", GetTarget().ToFloat());
  json.Set("curVal", fightableCharacter->curHP());
}

void CharacterStatusTrigger::Describe(engine::TypeBuilder<CharacterStatusTrigger>& type) {
  type.Base<CharacterBaseTrigger>();
  type.Fields<&CharacterStatusTrigger::statusMask>();
}

bool CharacterStatusTrigger::Evaluate(AIBehaviors&) {
  return fightableCharacter && fightableCharacter->ContainsStatus(statusMask);
}

bool CheckSPTrigger::Evaluate(AIBehaviors&) {
  return fightableCharacter && fightableCharacter->curSP() >= fightableCharacter->maxSP();
}

void CheckSPTrigger::OnTaken() {
  // Needs no null test, since the trigger is taken only after `Evaluate` has found a fighter. The
  // full amount is subtracted, not the current one.
  fightableCharacter->ChangeSP(-fightableCharacter->maxSP(), ChangeStatus::RecSPCommon);
}

// ---- Followers and commands

void PuppetCountTrigger::Describe(engine::TypeBuilder<PuppetCountTrigger>& type) {
  type.Base<CharacterBaseTrigger>().Fields<&PuppetCountTrigger::mode, &PuppetCountTrigger::expectedCount>();
}

bool PuppetCountTrigger::Evaluate(AIBehaviors&) {
  if (!character) return false;
  const int32_t count = character->GetSubordinateCount();
  // With an `expectedCount` of 2 and 3 followers, only `GreaterThanOrEquals` passes.
  return (mode == Mode::Equals && count == expectedCount) ||
         (mode == Mode::LessThanOrEquals && count <= expectedCount) ||
         (mode == Mode::GreaterThanOrEquals && count >= expectedCount);
}

void CharacterCommandTrigger::Describe(engine::TypeBuilder<CharacterCommandTrigger>& type) {
  using Self = CharacterCommandTrigger;
  type.Base<CharacterBaseTrigger>();
  type.Fields<&Self::listeningCommand, &Self::resetMode>();
}

void CharacterCommandTrigger::Init(AIBehaviors& fsm) {
  CharacterBaseTrigger::Init(fsm);
  if (character) Listen(character->onCharacterCommand, &CharacterCommandTrigger::OnCommand);
  if (resetMode == ResetMode::resetOnInit) triggered_ = false;
}

void CharacterCommandTrigger::Uninit(AIBehaviors& fsm) {
  // In this mode the subscription is kept, so a command that arrives between `Uninit` and the next
  // `Init` still counts. In the other mode listening stops here and `Init` clears the flag, so
  // such a command is lost.
  if (resetMode == ResetMode::resetOnUninit) {
    triggered_ = false;
  } else if (character) {
    StopListening(character->onCharacterCommand, &CharacterCommandTrigger::OnCommand);
  }
  CharacterBaseTrigger::Uninit(fsm);
}

void CharacterCommandTrigger::OnCommand(const std::string& command) {
  if (command == listeningCommand) triggered_ = true;
}

// ---- Fights

void FightingTrigger::Describe(engine::TypeBuilder<FightingTrigger>& type) {
  using Self = FightingTrigger;
  type.Base<CharacterBaseTrigger>()
      .Fields<&Self::listenMode, &Self::listenAnyAttackType, &Self::listenAttackType>();
}

void FightingTrigger::SetupListenTarget(AIBehaviors&) {
  listenTarget = fightableCharacter;
}

void FightingTrigger::Init(AIBehaviors& fsm) {
  CharacterBaseTrigger::Init(fsm);
  // Must follow the base call, which finds the fighter, and precede the subscription below, which
  // needs the target.
  SetupListenTarget(fsm);
  if (listenTarget) {
    switch (listenMode) {
      case ListenMode::ListenAttacking:
        Listen(listenTarget->onAttacking, &FightingTrigger::OnFight);
        break;
      case ListenMode::ListenAttacked:
        Listen(listenTarget->onAttacked, &FightingTrigger::OnFight);
        break;
      case ListenMode::ListenAttackBoxTrigger:
        Listen(listenTarget->onAttackBoxTriggered, &FightingTrigger::OnBoxTriggered);
        break;
    }
  }
  // A hit from before this run of the state must not count.
  triggered_ = false;
  attackType_ = AttackType::NormalAttack;
}

void FightingTrigger::OnBoxTriggered(const AttackInfo& info) {
  triggered_ = true;
  // Kept here because the box event delivers its own `AttackInfo`; the other modes read the type
  // from the fighter's last context. Of several events between two tests, the latest type wins.
  attackType_ = info.attackType;
}

bool FightingTrigger::Evaluate(AIBehaviors&) {
  // Reading the flag also clears it, so one hit passes at most once. A hit of the wrong attack
  // type is used up as well.
  if (!listenTarget || !std::exchange(triggered_, false)) return false;
  if (listenMode == ListenMode::ListenAttacking) {
    return listenAnyAttackType || listenAttackType == listenTarget->lastAttackingContext.attackType;
  }
  // A dead target blocks only the two modes below; an attack it made itself was already answered
  // above.
  if (listenTarget->isDead) return false;
  const AttackType happened =
      listenMode == ListenMode::ListenAttacked ? listenTarget->lastAttackedContext.attackType : attackType_;
  return listenAnyAttackType || listenAttackType == happened;
}

void FallTrigger::Init(AIBehaviors& fsm) {
  BaseTrigger::Init(fsm);
  // The message is the only effect, as the trigger doesn't pass for a fighter either.
  if (fsm.GetComponent<FightableCharacter>()) return;
  engine::Log::Info("{0} is only available to {1}.", GetType().GetName(), "FightableCharacter");
}

}  // namespace battle
