/*
 * Tests for the condition tree of a status effect: whether the current battle event matches a set
 * of filters, how an attribute compares with a threshold, and whether the fighter has given
 * effects. The event test reads nearly everything from `args`, while the other two ignore `args`
 * and ask the fighter. The attribute test picks its threshold in `Init`, so it has to be
 * initialised before it is evaluated.
 */
#include "battle/effects/LogicConditions.h"

#include "battle/data/StatusEffectData.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/FixedPointFields.h"

namespace battle {

// ---- Battle events

namespace {

using Names = std::vector<std::string>;

bool Contains(const Names& names, const std::string& name) {
  return std::ranges::find(names, name) != names.end();
}
// An empty filter lets everything pass.
bool Passes(const Names& filter, const std::string& name) {
  return filter.empty() || Contains(filter, name);
}
// An empty mask lets everything pass; otherwise one shared bit is enough. Filter 3 with value 2
// gives 2 and passes, while filter 1 with value 2 gives 0 and fails.
template <class Mask>
bool Passes(Mask filter, Mask value) {
  return filter == Mask{} || (static_cast<int32_t>(filter) & static_cast<int32_t>(value)) != 0;
}

}  // namespace

bool LogicBattleEventCondition::Evaluate(FightableCharacter& character, const ConditionArgs& args) const {
  if (eventType == BattleEventFlag::None) return true;
  // Keeps just the bits that are both asked for and reported. A filter below applies only if one
  // of these bits belongs to its group, so a filter set for another kind of event can't block this
  // one.
  const BattleEventFlag event = eventType & args.eventType;
  if (event == BattleEventFlag::None) return false;
  const auto carries = [event](BattleEventFlag events) { return HasAny(event, events); };
  if (carries(BattleEventFlag::OnHPChanged) && onlyCheckHPIncreased && args.hpChange <= 0) return false;
  if (carries(Flags::ChangeStatus) && !Passes(changeStatus, args.changeStatus)) return false;
  if (carries(Flags::AttackType) &&
      !(Passes(attackType, args.attackType) && Passes(attackSkillType, args.attackSkillType))) {
    return false;
  }
  if (carries(Flags::StateType) && !Passes(stateType, args.stateType)) return false;
  if (carries(Flags::SelfStates) && !Passes(selfStates, args.selfState)) return false;
  // The exception lists work the other way round from filters: a name found there rejects the
  // event, and an empty list rejects nothing.
  if (carries(Flags::SelfStatesEx) &&
      (!Passes(selfPrevStates, args.selfPrevState) || Contains(selfStatesExcepton, args.selfState) ||
       Contains(selfPrevStatesException, args.selfPrevState))) {
    return false;
  }
  if (carries(Flags::OpponentStates) && !Passes(opponentStates, args.opponentState)) return false;
  if (carries(Flags::BuffType) && !(Passes(buffType, args.buffType) && Passes(buffNames, args.buffName))) {
    return false;
  }
  return !carries(Flags::PuppetType) || Battlefield::current->CheckPuppets(puppetCondition, character);
}

void LogicBattleEventCondition::Describe(engine::TypeBuilder<LogicBattleEventCondition>& type) {
  using Self = LogicBattleEventCondition;
  type.Base<LogicConditionBase>()
      .Fields<&Self::eventType, &Self::changeStatus, &Self::attackType, &Self::attackSkillType,
              &Self::stateType, &Self::selfStates, &Self::selfPrevStates, &Self::selfStatesExcepton,
              &Self::selfPrevStatesException, &Self::opponentStates, &Self::buffType, &Self::buffNames,
              &Self::puppetCondition, &Self::onlyCheckHPIncreased>();
}

// ---- Values

void LogicAttrCondition::Init(FightableCharacter&) {
  const StatusEffectData* const data = effectData();
  if (!data) return;
  // A threshold from the effect's data takes precedence over `value`, which then serves only as
  // the fallback.
  fromData_ = attrName == AttrName::HP   ? data->attrConValueHP
              : attrName == AttrName::SP ? data->attrConValueSP
                                         : data->attrConValueTP;
}

bool LogicAttrCondition::Evaluate(FightableCharacter& character, const ConditionArgs&) const {
  if (character.curHP() <= 0 && !checkEvenDying) return false;
  if (attrName < AttrName::HP || attrName > AttrName::TP) return false;
  const int32_t max = GetMax(character, attrName);
  const int32_t amount = attrValue == AttrValue::Max ? max : GetCurrent(character, attrName);
  const LFloat measured = valueType == AttrValueType::Ratio ? RatioOf(amount, max) : LFloat(amount);
  return Compare(compareType, measured, fromData_.value_or(value));
}

void LogicAttrCondition::Describe(engine::TypeBuilder<LogicAttrCondition>& type) {
  using Self = LogicAttrCondition;
  type.Base<LogicConditionBase>()
      .Fields<&Self::compareType, &Self::attrName, &Self::attrValue, &Self::valueType, &Self::value,
              &Self::checkEvenDying>();
}

// ---- Other effects

bool LogicBuffCondition::Evaluate(FightableCharacter& character, const ConditionArgs&) const {
  // An effect the fighter lacks never qualifies, whatever `compareType` says: a test for fewer
  // than 3 stacks fails when the effect is absent.
  const auto qualifies = [&](const std::string& name) {
    const CharacterEffect* const effect = character.GetStatusEffect(name);
    return effect && Compare(compareType, effect->accumulatedTimes, buffAccumulatedTimes);
  };
  switch (checkType) {
    case CheckType::OwnsAnyDebuff:
      return character.ContainsDebuff();
    case CheckType::OwnsAnyBlockBuff:
      return character.IsBlocked();
    case CheckType::OwnsAnySpecifiedBuff:
      return specifiedBuffs.empty() || std::ranges::any_of(specifiedBuffs, qualifies);
    case CheckType::OwnsAllSpecifiedBuffs:
      // `all_of` is true for an empty list, so both checks on specified effects hold when none is
      // named.
      return std::ranges::all_of(specifiedBuffs, qualifies);
  }
  return false;
}

void LogicBuffCondition::Describe(engine::TypeBuilder<LogicBuffCondition>& type) {
  using Self = LogicBuffCondition;
  type.Base<LogicConditionBase>()
      .Fields<&Self::checkType, &Self::specifiedBuffs, &Self::compareType, &Self::buffAccumulatedTimes>();
}

}  // namespace battle
