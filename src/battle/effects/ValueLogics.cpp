/*
 * Applies changes of value over time. ChangeValueLogic adds up the stacks and keeps the timer, and
 * its OnUpdate calls the virtual Change when one is due. The derived classes choose the base for
 * percentages and apply the result: HP goes through healing bonuses or damage correction, SP and
 * TP stop at a minimum, and experience and gold are sent out as messages. StoppableValueLogic adds
 * an early end when the fighter is damaged.
 */
#include "battle/effects/ValueLogics.h"

#include "battle/fighters/Player.h"
#include "core/FixedPointFields.h"
#include "core/MessengerEvents.h"
#include "engine/As.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void ChangeValueLogic::Describe(engine::TypeBuilder<ChangeValueLogic>& type) {
  using Self = ChangeValueLogic;
  type.In("StatusEffectNameSpace")
      .Base<CharacterBaseLogic>()
      .Fields<&Self::value, &Self::valueAsPercentage, &Self::option, &Self::interval, &Self::delay,
              &Self::changeByFrame>();
}

void StoppableValueLogic::Describe(engine::TypeBuilder<StoppableValueLogic>& type) {
  using Self = StoppableValueLogic;
  type.In("StatusEffectNameSpace").Base<ChangeValueLogic>();
  type.Fields<&Self::stopOnDamaged, &Self::triggerFX>();
}

void ChangeHPLogic::Describe(engine::TypeBuilder<ChangeHPLogic>& type) {
  type.In("StatusEffectNameSpace").Base<StoppableValueLogic>();
  type.Fields<&ChangeHPLogic::calcBy, &ChangeHPLogic::minRemainingHP>();
}

void ChangeSPLogic::Describe(engine::TypeBuilder<ChangeSPLogic>& type) {
  type.In("StatusEffectNameSpace").Base<ChangeValueLogic>();
  type.Fields<&ChangeSPLogic::calcBy, &ChangeSPLogic::minRemainingSP>();
}

void ChangeTPLogic::Describe(engine::TypeBuilder<ChangeTPLogic>& type) {
  type.In("StatusEffectNameSpace").Base<ChangeValueLogic>();
  type.Fields<&ChangeTPLogic::calcBy, &ChangeTPLogic::minRemainingTP>();
}

// ---- When and how much

void ChangeValueLogic::OnStart() {
  if (effectData()) fromData_ = FromData(*effectData());
  accumulatedValue = fromData_.value_or(value);
  isStarted_ = false;
  ticker_ = InitialTicker();
}

LFloat ChangeValueLogic::ValueOf(const StatusEffectData* data) const {
  // Used for adding and for removing a stack, so that the sum returns to its former value if both
  // come with the same data.
  return data ? FromData(*data) : fromData_.value_or(value);
}

bool ChangeValueLogic::OnUpdate() {
  ticker_ += changeByFrame ? LFloat(character->GetCurrentStateAnimationFrameDiff()) : kTick;
  if (!isStarted_) {
    // Strictly greater: with a delay of 0 the first change comes as soon as any time has been
    // added, thus not while an animation stands still.
    if (ticker_ > delay) {
      Change();
      isStarted_ = true;
      // Keeps the time beyond the delay, so that the first interval is not too long.
      ticker_ -= delay;
    }
  } else if (option == Option::ChangeByInterval && ticker_ >= interval) {
    Change();
    // Subtracts instead of setting to zero, so that no time is lost: with an interval of 1, a
    // timer at 1.02 goes on from 0.02. One update makes at most one change, and a surplus waits
    // for the next.
    ticker_ -= interval;
  }
  // With `ChangeOnce`, returns false from the update that made the change; with intervals, stays
  // true.
  return !isStarted_ || option != Option::ChangeOnce;
}

int32_t ChangeValueLogic::GetAmount(int32_t base) const {
  // A sum of 0.25 with a base of 1200 gives 300. Without `valueAsPercentage`, the base is ignored.
  return (valueAsPercentage ? accumulatedValue * LFloat(base) : accumulatedValue).ToInt();
}

void StoppableValueLogic::OnStart() {
  ChangeValueLogic::OnStart();
  isStoped_ = false;
  // Damage just sets a flag. The next OnUpdate sees it and returns false without another change.
  if (stopOnDamaged) Listen(character->onDamaged, &StoppableValueLogic::OnDamaged);
}

void StoppableValueLogic::OnFinish() {
  if (stopOnDamaged && character) StopListening(character->onDamaged, &StoppableValueLogic::OnDamaged);
}

void StoppableValueLogic::PlayTriggerFX() {
  if (triggerFX.IsValid()) StateComponent::PlayFXOnce(*owner, std::span<const BaseFX>(&triggerFX, 1));
}

// ---- The changes

void ChangeHPLogic::OnStart() {
  // The attack is stored at the start, so later changes to the maker, or its disappearance, do not
  // alter the amount.
  makerAtt_ = maker ? maker->attack() : 0;
  StoppableValueLogic::OnStart();
}

void ChangeHPLogic::Change() {
  if (character->isDead) return;
  PlayTriggerFX();
  const int32_t base = calcBy == CalcBy::MaxHP       ? character->maxHP()
                       : calcBy == CalcBy::CurrentHP ? character->curHP()
                                                     : makerAtt_;
  LFloat coefficient;
  if (statusEffect->effectDamageType == StatusEffect::EffectDamageType::Heal) {
    const CharacterEnhancement& enh = character->enhancement;
    // The sum of both bonuses cannot fall below 0, so penalties never reduce healing below its
    // normal amount. With bonuses of 0.25 and 0.25, a heal of 100 becomes 150.
    coefficient = std::max(LFloat::zero, enh.healCoefficientEnh + enh.addHPCoefficientEnh);
  }
  const int32_t amount = (GetAmount(base) * (LFloat::one + coefficient)).ToInt();
  // A copy, which stays valid even if the change of HP ends the effect.
  const std::string name = statusEffect->name;
  if (amount >= 0) {
    character->ChangeHP(amount, maker.Get(), ChangeStatus::None, name);
    return;
  }
  int32_t resisted = 0;
  // Damage is passed as a positive number and turned negative again below: an amount of -80 goes
  // in as 80. The fighter is tested again after this call, as it may no longer exist.
  const int32_t damage = character->CorrectDamage(-amount, resisted);
  if (character) {
    character->ChangeHPDefensively(-damage, maker.Get(), ChangeStatus::None, name, false, minRemainingHP);
  }
}

namespace {

// Limits a loss, so that it stops at `floor`.
int32_t KeepFloor(int32_t amount, bool drains, int32_t current, int32_t floor) {
  // With 30 left and a floor of 20, a loss of 15 is cut to 10. At or below the floor nothing is
  // lost. A floor of 0 or less does not shorten a loss, so the result may go below it.
  if (!drains) return amount;
  if (current <= floor) return 0;
  return floor > 0 && current + amount < floor ? floor - current : amount;
}

}  // namespace

void ChangeSPLogic::Change() {
  if (character->isDead) return;
  const int32_t amount = GetAmount(calcBy == CalcBy::MaxSP ? character->maxSP() : character->curSP());
  // The sign of the summed value decides whether this is a loss, not the rounded amount.
  character->ChangeSP(KeepFloor(amount, accumulatedValue < LFloat::zero, character->curSP(), minRemainingSP),
                      ChangeStatus::RecSPCommon);
}

void ChangeTPLogic::Change() {
  if (character->isDead) return;
  const int32_t amount = GetAmount(calcBy == CalcBy::MaxTP ? character->maxTP() : character->curTP());
  character->ChangeTP(KeepFloor(amount, accumulatedValue < LFloat::zero, character->curTP(), minRemainingTP),
                      ChangeStatus::RecTPCommon);
}

void ChangeXPLogic::Change() {
  const auto* const player = engine::As<Player>(character.Get());
  if (!player || player->isDead) return;
  PlayTriggerFX();
  // Sends the sum of the stacks as it is, with the flag for percentages; the receiver has to work
  // out the amount.
  core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_CHANGE_XP, player->playerID(), accumulatedValue,
                             valueAsPercentage);
}

void ChangeGoldLogic::Change() {
  const auto* const player = engine::As<Player>(character.Get());
  if (!player || player->isDead) return;
  PlayTriggerFX();
  core::Messenger::Broadcast(MessengerEvents::ON_PLAYER_CHANGE_GOLD, player->playerID(), accumulatedValue,
                             valueAsPercentage);
}

}  // namespace battle
