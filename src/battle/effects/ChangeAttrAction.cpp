/*
 * Turns one number into a change of a fighter's HP, SP or TP. Init takes that number from the
 * status effect's data if there is any, and GetValue later picks between it, the configured
 * `value` and a correction by stacks. Execute uses the number as it is or as a ratio of what
 * GetSource returns, then passes the result to the character. The visual effect comes last, so
 * that it can depend on the outcome.
 */
#include "battle/effects/ChangeAttrAction.h"

#include "battle/data/StatusEffectData.h"
#include "core/FixedPointFields.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void ChangeAttrAction::BuffCorrection::Describe(engine::TypeBuilder<BuffCorrection>& type) {
  using Self = BuffCorrection;
  type.Fields<&Self::buffName, &Self::maxAccumulatedTimes, &Self::correctedValue>();
}

void ChangeAttrAction::Describe(engine::TypeBuilder<ChangeAttrAction>& type) {
  using Self = ChangeAttrAction;
  type.Base<LogicActionBase>()
      .Fields<&Self::attrName, &Self::valueType, &Self::valueSource, &Self::accumulated, &Self::value,
              &Self::triggerFX, &Self::useBuffCorrection, &Self::specifiedBuffs>();
}

void ChangeAttrAction::Init(FightableCharacter&) {
  const StatusEffectData* const data = effectData();
  if (!data) return;
  // Any attribute other than HP and SP reads the TP value. GetValue falls back to the configured
  // `value` only while `fromData_` is empty.
  fromData_ = attrName == AttrName::HP   ? data->attrActValueHP
              : attrName == AttrName::SP ? data->attrActValueSP
                                         : data->attrActValueTP;
}

void ChangeAttrAction::Execute(FightableCharacter& character, const ActionArgs& args) {
  // With a ratio of 0.25 and a source of 2000 the amount is 500. For a plain value, GetSource
  // isn't called at all.
  const LFloat part = GetValue(character);
  const int32_t amount =
      (valueType == AttrValueType::Value ? part : LFloat(GetSource(character, args)) * part).ToInt();
  if (attrName == AttrName::HP) {
    // HP goes by what ChangeHP reports, so a change that came to nothing shows no visual effect.
    // SP and TP go by the requested amount instead.
    if (ChangeHP(character, amount) == 0) return;
  } else {
    if (amount == 0) return;
    if (attrName == AttrName::SP) character.ChangeSP(amount, ChangeStatus::RecSPCommon);
    if (attrName == AttrName::TP) character.ChangeTP(amount, ChangeStatus::RecTPCommon);
  }
  if (triggerFX.IsValid() && ownerObject()) {
    StateComponent::PlayFXOnce(*ownerObject(), std::span<const BaseFX>(&triggerFX, 1));
  }
}

LFloat ChangeAttrAction::GetValue(const FightableCharacter& character) const {
  LFloat buffCorrectedValue;
  // A separate flag is needed because corrections may add up to zero, which still has to replace
  // the normal value.
  bool isBuffCorrected = false;
  if (useBuffCorrection) {
    for (const BuffCorrection& correction : specifiedBuffs) {
      const CharacterEffect* const effect = character.GetStatusEffect(correction.buffName);
      if (correction.maxAccumulatedTimes <= 0 || !effect) continue;
      // The count is one more than `accumulatedTimes`, so 0 means one stack. With a limit of 3 and
      // a corrected value of 5, `accumulatedTimes` 1 adds 10, and 2 or more adds 15. Corrections
      // for several effects are summed.
      const int32_t stacks = std::min(correction.maxAccumulatedTimes, effect->accumulatedTimes + 1);
      buffCorrectedValue += correction.correctedValue * LFloat(stacks);
      isBuffCorrected = true;
    }
  }
  return isBuffCorrected ? buffCorrectedValue : fromData_.value_or(value);
}

int32_t ChangeAttrAction::GetSource(const FightableCharacter& character, const ActionArgs& args) const {
  switch (valueSource) {
    case ValueSource::Current:
      return GetCurrent(character, attrName);
    case ValueSource::Max:
      return GetMax(character, attrName);
    case ValueSource::Damage:
      // `accumulated` matters only for the two damage sources, where it selects the total over the
      // single hit.
      return accumulated ? args.totalDamage : args.damage;
    case ValueSource::ActualDamage:
      return accumulated ? args.totalActualDamage : args.actualDamage;
    case ValueSource::AttackerAttack:
      return args.attackerAttack;
    case ValueSource::MakerAttack:
      return args.makerAttack;
  }
  return 0;
}

int32_t ChangeAttrAction::ChangeHP(FightableCharacter& character, int32_t amount) const {
  const LFloat bonus = character.enhancement.addHPCoefficientEnh;
  // Scales healing only: a bonus of 0.5 turns 100 into 150, while negative amounts pass unchanged.
  if (amount > 0 && bonus > -LFloat::one) amount = (LFloat(amount) * (LFloat::one + bonus)).ToInt();
  const auto fighter = [](engine::SceneObject* object) {
    return object ? object->GetComponent<FightableCharacter>() : nullptr;
  };
  // The change is credited to the maker of the effect. The owner stands in if there is no effect,
  // no maker, or a maker without a fighter component.
  FightableCharacter* const maker = fighter(statusEffect ? statusEffect->maker.Get() : nullptr);
  return character.ChangeHPDefensively(amount, maker ? maker : fighter(ownerObject()), ChangeStatus::None,
                                       effectName(), false, 0);
}

}  // namespace battle
