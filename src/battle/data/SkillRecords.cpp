// Readers of the skill tables.
#include "battle/data/AttackEffectItem.h"
#include "battle/data/SkillAIData.h"
#include "battle/data/SkillBasicData.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/data/SkillModeData.h"
#include "battle/data/SkillPassiveData.h"

namespace battle {

// Fills the record from one row of the table. The state name, skill mask, `forceCast` and
// `cdAdjustable` aren't read here, because they come from the skill's SkillBasicData.
void SkillInitiativeData::From(const TableRow& row) {
  using Self = SkillInitiativeData;
  row.Read<&Self::skillID, &Self::level, &Self::toSkillID, &Self::spRequirement, &Self::storagePowerType,
           &Self::storageCanBreak, &Self::indicatorBreakAttack, &Self::maxStoreTimes, &Self::maxStoreMultiple,
           &Self::cdTime, &Self::attackDistance, &Self::lockTargetDistance>(*this);
  // The multiple is a factor on damage, so a row with 0 means "no increase" and becomes 1; left at
  // 0, a full charge would wipe out the damage.
  if (maxStoreMultiple == LFloat::zero) maxStoreMultiple = LFloat::one;
  // Without a lock distance of its own, a skill locks targets as far as it attacks: attackDistance
  // 6 and lockTargetDistance 0 give 6. Both must have been read before this.
  if (lockTargetDistance == LFloat::zero) lockTargetDistance = attackDistance;
  row.Read<&Self::attackRangeType, &Self::attackRangeValue, &Self::alertDistance>(*this);
  // True for each skill that comes from a table, while a default or reset record has false.
  autoLockTarget = true;
  row.Read<&Self::ammoCost>(*this);
  row.ReadList("effectIDs", effectIDs, TableRow::Empty::Keep);
  row.ReadRecords("statusEffects", statusEffects, &StatusEffectInfo::Parse);
  row.ReadArray("efficiencies", efficiencies);
}

void SkillInitiativeData::Reset() {
  // Assigning from a lasting default object, not from a temporary, lets the lists be emptied while
  // keeping their memory for the next CopyFrom.
  static const SkillInitiativeData defaultData;
  CopyFrom(defaultData);
}

void SkillBasicData::From(const TableRow& row) {
  using Self = SkillBasicData;
  int32_t number = 0;
  row.Read<&Self::skillID, &Self::stateName, &Self::skillMask>(*this);
  row.Read("attackType", number);
  attackType = AttackTypeConverter::From(number);
  // The number is set back to 0 before the call, so that the value of attackType can't pass for
  // the skill type if the read leaves it alone.
  row.Read("attackSkillType", number = 0);
  attackSkillType = SkillTypeConverter::From(number);
  row.Read<&Self::forceCast, &Self::cdAdjustable>(*this);
  dialogueTexts = row.Pieces("dialogueTexts", TableRow::Empty::Skip);
  extraAudioInfos.clear();
}

// With a default level of 2, "Burn" gives level 2 and "Burn~3" gives level 3. "~3" and "Burn~0"
// give false, since an effect needs a name and a positive level.
bool SkillPassiveData::EffectInfo::From(const std::string& element, int32_t defaultLevel) {
  const std::vector<std::string> parts = SplitParts(element);
  effectName = parts[0];
  level = parts.size() > 1 ? engine::ParseInt32(parts[1]) : defaultLevel;
  return !effectName.empty() && level > 0;
}

void SkillPassiveData::From(const TableRow& row) {
  using Self = SkillPassiveData;
  // The level has to be read before the effects, which take it as their default level.
  row.Read<&Self::skillID, &Self::level>(*this);
  row.ReadRecords("statusEffects", statusEffects,
                  [this](EffectInfo& info, const std::string& piece) { return info.From(piece, level); });
}

void SkillModeData::From(const TableRow& row) {
  using Self = SkillModeData;
  row.Read<&Self::projectileEfficiencyBonus, &Self::efficiencyBonus, &Self::spRequirementBonus>(*this);
  row.ReadList("effectIDs", effectIDs, TableRow::Empty::Keep);
  row.ReadList("projectileEffectIDs", projectileEffectIDs, TableRow::Empty::Keep);
}

void AttackEffectItem::From(const TableRow& row) {
  using Self = AttackEffectItem;
  // The column's name differs from the field's, so it is given explicitly.
  row.Read("effectID", id);
  row.Read<&Self::turnAround, &Self::attackFlinch, &Self::attackFlinchTime, &Self::statusEffectName,
           &Self::statusEffectTime, &Self::statusEffectLevel, &Self::statusEffectProbability,
           &Self::statusEffectProbabilityAtBack, &Self::applyStatusEffectByDir, &Self::backDamageBonus,
           &Self::nextStateName, &Self::deadStateName>(*this);
}

void SkillAIData::From(const TableRow& row) {
  using Self = SkillAIData;
  row.Read<&Self::skillID, &Self::shapType, &Self::needTarget, &Self::minDistance, &Self::maxDistance>(*this);
  std::string text;
  row.Read("hpLessThan", text);
  // The limit is read as text first to tell an empty cell from a zero: "" turns the check off,
  // while "0" turns it on with a limit of 0.
  checkHP = !text.empty() && row.Guard("hpLessThan", [&] { hpLessThan = engine::ParseFloat(text); });
  if (!checkHP) hpLessThan = 0;
  noBuffs = row.Pieces("noBuffs", TableRow::Empty::Skip);
  row.ReadRecords("distanceByStrategyLevels", distanceByStrategyLevels,
                  [](DistanceInfo& info, const std::string& piece) {
                    const std::vector<std::string> parts = SplitParts(piece);
                    // "2~5" gives min 2 and max 5. A single number is the maximum, so "5" sets max
                    // and leaves min as it was.
                    if (parts.size() > 1) info.min = engine::ParseFloat(parts[0]);
                    info.max = engine::ParseFloat(parts[parts.size() > 1 ? 1 : 0]);
                    return true;
                  });
}

}  // namespace battle
