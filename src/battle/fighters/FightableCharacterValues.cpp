// Changes of a fighter's HP, SP (for skills), TP (against flinching), shield and rage, with texts and events.
#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "engine/base/Scoped.h"

namespace battle {

using core::Messenger;
using Effect = HPChangeEffect;

namespace {

bool IsSelf(const Character* character) {
  const auto* const player = engine::As<Player>(character);
  return player && player->isSelf();
}

// Adds in 64 bits: scripts refill values with very large amounts, which would overflow.
int32_t AddWithin(int32_t value, int32_t amount, int32_t max) {
  // With value 50 and max 100, an amount of 2147483647 makes 2147483697 in 64 bits and gives 100,
  // while -60 gives 0. The lower bound is applied last, so the result isn't negative even if max
  // is.
  return static_cast<int32_t>(std::max<int64_t>(0, std::min<int64_t>(int64_t{value} + amount, max)));
}

}  // namespace

void FightableCharacter::maxHP(int32_t value) {
  // Sent before the new value is stored: a listener should take the maximum from the argument. The
  // current HP is not adjusted here.
  if (value != values_.myMaxHP)
    Messenger::Broadcast(MessengerEvents::ON_CHARACTER_MAXHP_CHANGED, this, value);
  values_.myMaxHP = value;
}

// ---- HP

int32_t FightableCharacter::ChangeHP(int32_t amount, FightableCharacter* maker, ChangeStatus status,
                                     const std::string& buffName, bool ignoreDeadState, int32_t minHP) {
  // The result is the change really made, so 0 also stands for a refused call.
  if (!interactive() || isDead || Battlefield::current->isBattleEnded()) return 0;
  // Set only while OnHPPreChanged runs below, so this stops healing from nested calls during a
  // forced death.
  if (values_.isDying && amount > 0) return 0;
  if (amount == 0) {
    // Compared as a whole: a parry combined with other flags shows no text here.
    if (status == ChangeStatus::Parry)
      ShowText(HPChangeArgs::Make(Effect::Parry, HPChangeValueType::None, 0));
    return 0;
  }
  const int32_t lastHP = curHP();
  const int64_t wanted = int64_t{lastHP} + amount;
  // Example: at 100 HP, -150 with a minHP of 1 wants -50, gets 1 and changes by -99. At 90 of 100
  // HP, +30 stops at 100 and changes by 10.
  const auto newHP = static_cast<int32_t>(wanted < minHP ? minHP : std::min<int64_t>(wanted, maxHP()));
  const int32_t change = newHP - lastHP;
  // Ignore a reversed change: with `minHP` above the current HP, damage would heal.
  if (change == 0 || (change > 0) != (amount > 0)) return 0;
  // Reset these before `onHPChanged` runs. A listener may kill the fighter by more damage: the nested
  // ChangeHP then reports the death and sets them, which keeps this call from reporting it again.
  values_.deathIsTold = values_.deathIsPassedOn = false;
  // Stored before the hook below despite its name, so nested calls start from the new HP.
  curHP(newHP);
  {
    // A fighter that a state of the dead kills can't be saved by status effects that heal it now.
    const engine::Scoped dying(values_.isDying,
                               ignoreDeadState && HasAny(status, ChangeStatus::KillSilently));
    OnHPPreChanged(status, change);
  }
  // Reads the HP again instead of using newHP, because status effects run by the hook may have
  // healed the fighter from 0 and so averted the death.
  isDead = curHP() < 1;
  // A mount is not marked dead at 0 HP. It reports by its own message, and OnDamaged then treats
  // it as a survivor, without onDead.
  if (curHP() <= 0 && isMount) {
    isDead = false;
    Messenger::Broadcast(MessengerEvents::ON_PLAYER_MOUNTDEAD, networkID());
  }
  OnHPChanged(change);
  if (change < 0) {
    // Damage is reported as asked for, healing as achieved: a blow of 150 against 100 HP shows the
    // full 150, though this method returns -100.
    OnDamaged(maker, amount, status, buffName, ignoreDeadState, lastHP);
  } else {
    OnTreated(change, status, buffName);
  }
  return change;
}

void FightableCharacter::OnHPChanged(int32_t) {
  if (headInfo()) headInfo()->SetHP(curHP(), maxHP(), *this);
}

void FightableCharacter::OnDamaged(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                                   const std::string& buffName, bool ignoreDeadState, int32_t) {
  // A silent kill hides only the text; the damage message and the handling of death still follow.
  if (!HasAny(status, ChangeStatus::KillSilently)) ShowDamage(attacker, value, status, buffName);
  Messenger::Broadcast(MessengerEvents::ON_CHARACTER_DAMAGED, attacker, this, value);
  if (!isDead) {
    if (CharacterView::current && GetSceneObject().IsActiveInHierarchy())
      CharacterView::current->OnDamaged(*this);
    return;
  }
  // Tells each death once. If a listener's nested ChangeHP has already killed the fighter, the
  // flag is set and the outer call ends here.
  if (std::exchange(values_.deathIsTold, true)) return;
  orders.DropWalk();
  orders.DropWaiting();
  // Release the locks on the dead fighter, or attackers would turn to wherever it is revived.
  for (const auto& fighter : Battlefield::current->GetFightableCharacters()) {
    if (fighter && fighter->lockedOpponent() == this) fighter->lockedOpponent(nullptr);
  }
  // With ignoreDeadState only this transition is skipped; the orders, the locks and the event are
  // handled alike.
  if (!ignoreDeadState && damageCom_) damageCom_->TransiteToDefaultDeadState();
  if (isFloatingCharInfoEnabled)
    Messenger::Broadcast(MessengerEvents::ON_ENABLE_FLOATING_CHAR_INFO, this, false);
  // Comes last, so listeners find the orders dropped and the locks released. The attacker is null
  // for deaths by Kill.
  onDead(attacker, *this);
}

void FightableCharacter::ShowDamage(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                                    const std::string& buffName) {
  HPChangeValueType kind = IsSelf(this) ? HPChangeValueType::PlayerDamage : HPChangeValueType::Ignore;
  // Being the attacker outweighs being the victim. Flags are tried in the order critical, back,
  // break, as in StatusToEffect, so that colour and effect agree: a critical hit from behind
  // counts as critical.
  if (IsSelf(attacker)) {
    kind = HasAny(status, ChangeStatus::Crit)          ? HPChangeValueType::PlayerCrit
           : HasAny(status, ChangeStatus::BackAttack)  ? HPChangeValueType::PlayerBackAttack
           : HasAny(status, ChangeStatus::BreakAttack) ? HPChangeValueType::PlayerBreakAttack
                                                       : HPChangeValueType::PlayerAttack;
  }
  ShowText(HPChangeArgs::Make(StatusToEffect(status), kind, value, buffName, true));
}

void FightableCharacter::OnTreated(int32_t value, ChangeStatus status, const std::string& buffName) {
  ShowText(HPChangeArgs::Make(StatusToEffect(status),
                              IsSelf(this) ? HPChangeValueType::Treat : HPChangeValueType::Ignore, value,
                              buffName, true));
}

void FightableCharacter::Kill(bool ignoreDeadState) {
  if (GetSceneObject().IsActiveInHierarchy() && interactive() && !isDead) {
    // Goes through ChangeHP so that death has its usual consequences. Only with ignoreDeadState is
    // healing blocked on the way; without it, an effect that heals in the hook can still save the
    // fighter.
    ChangeHP(-curHP(), nullptr, ChangeStatus::KillSilently, {}, ignoreDeadState);
  }
}

int32_t FightableCharacter::CorrectDamage(int32_t damage, int32_t& resistedDamage) {
  // Without correctors resistedDamage is left as it was, so the caller must initialise it.
  if (damageCorrector.Empty()) return damage;
  int32_t corrected = damage;
  std::string buffName;
  damageCorrector(corrected, buffName);
  // Damage of 100 corrected to 30 gives 70; a corrector that raises the damage makes this
  // negative.
  resistedDamage = damage - corrected;
  // Only complete absorption gets a text. The first test keeps out damage that was 0 from the
  // start.
  if (corrected < damage && corrected == 0) {
    ShowText(HPChangeArgs::Make(Effect::Absorb, HPChangeValueType::None, 0, buffName, true));
  }
  return corrected;
}

// ---- SP, TP, shield and rage

void FightableCharacter::ChangeSP(int32_t amount, ChangeStatus status) {
  // The lock stops costs as well as gains.
  if (!interactive() || amount == 0 || isDead || isSPLocked) return;
  const int32_t lastSP = curSP();
  curSP(AddWithin(lastSP, amount, maxSP()));
  // Reports the change after clamping: +20 at 95 of 100 is reported as 5, and at 100 nothing is
  // reported.
  if (curSP() != lastSP) OnSPChanged(curSP() - lastSP, status);
}

void FightableCharacter::OnSPChanged(int32_t change, ChangeStatus status) {
  ShowText(HPChangeArgs::Make(StatusToEffect(status), HPChangeValueType::PlayerSP, change));
  onSPChanged(status);
}

void FightableCharacter::ChangeTP(int32_t amount, ChangeStatus status) {
  if (!interactive() || amount == 0 || isDead) return;
  const int32_t lastTP = curTP();
  curTP(AddWithin(lastTP, amount, maxTP()));
  if (curTP() != lastTP) OnTPChanged(curTP() - lastTP, status);
}

void FightableCharacter::OnTPChanged(int32_t change, ChangeStatus status) {
  if (headInfo()) headInfo()->SetTP(curTP(), maxTP());
  // Ordinary recovery shows only gains, and a change without status shows nothing. The bar and the
  // event are updated in all these cases.
  if (status != ChangeStatus::None && (status != ChangeStatus::RecTPCommon || change > 0)) {
    ShowText(HPChangeArgs::Make(StatusToEffect(status), HPChangeValueType::PlayerTP, change));
  }
  onTPChanged(status);
}

void FightableCharacter::ChangeShield(int32_t change) {
  // Takes negative changes too. The message carries no amount, so the shield must be updated first
  // for listeners to read it from the fighter.
  curShield(curShield() + change);
  Messenger::Broadcast(MessengerEvents::ON_CHANGE_SHIELD_FLOATING_TEXT, this);
}

void FightableCharacter::ChangeRageValue(int32_t value) {
  const auto* const player = engine::As<Player>(this);
  if (!player || isMount) return;
  // Carries the amount added, not the total, and is sent before the total changes.
  if (player->isSelf()) Messenger::Broadcast(MessengerEvents::ON_SELF_CHANGE_RAGE_VALUE, value);
  finalValue += value;
}

// ---- Texts

void FightableCharacter::ShowText(const HPChangeArgs* args) {
  // Make may return null, which means that there is nothing to show.
  if (args) Messenger::Broadcast(MessengerEvents::ON_CHANGE_HP_FLOATING_TEXT, this, *args);
}

HPChangeEffect FightableCharacter::StatusToEffect(ChangeStatus status) {
  // The order is the priority, because a status may carry several flags but a text shows one
  // effect: Crit with HitBlood gives Crit. Place a new entry by its importance.
  constexpr std::pair<ChangeStatus, Effect> kFirstWins[] = {
      {ChangeStatus::Crit, Effect::Crit},
      {ChangeStatus::BackAttack, Effect::BackAttack},
      {ChangeStatus::BreakAttack, Effect::BreakAttack},
      {ChangeStatus::BreakTP, Effect::BreakTP},
      {ChangeStatus::HitBlood, Effect::HitBlood},
      {ChangeStatus::RecSPOnKill, Effect::RecSPOnKill},
      {ChangeStatus::RecHPOnDam, Effect::RecHPOnDam},
      {ChangeStatus::RecHPOnBlo, Effect::RecHPOnBlo},
      {ChangeStatus::RecSPOnDam, Effect::RecSPOnDam},
      {ChangeStatus::RecSPOnBlo, Effect::RecSPOnBlo},
      {ChangeStatus::RecSPCommon, Effect::RecSPCommon},
      {ChangeStatus::RecTPCommon, Effect::RecTPCommon},
  };
  for (const auto& [bit, effect] : kFirstWins) {
    if (HasAny(status, bit)) return effect;
  }
  // Reached by flags that have no entry, such as KillSilently alone.
  return Effect::None;
}

}  // namespace battle
