// Readers of the skill tables.
#include "battle/data/AttackEffectItem.h"
#include "battle/data/SkillAIData.h"
#include "battle/data/SkillBasicData.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/data/SkillModeData.h"
#include "battle/data/SkillPassiveData.h"

namespace battle {

void SkillInitiativeData::From(const TableRow& row) {
  row.Read("skillID", skillID);
  row.Read("level", level);
  row.Read("toSkillID", toSkillID);
  row.Read("spRequirement", spRequirement);
  row.Read("storagePowerType", storagePowerType);
  row.Read("storageCanBreak", storageCanBreak);
  row.Read("indicatorBreakAttack", indicatorBreakAttack);
  row.Read("maxStoreTimes", maxStoreTimes);
  row.Read("maxStoreMultiple", maxStoreMultiple);
  row.Read("cdTime", cdTime);
  row.Read("attackDistance", attackDistance);
  row.Read("lockTargetDistance", lockTargetDistance);
  if (lockTargetDistance == LFloat::zero) lockTargetDistance = attackDistance;
  row.Read("attackRangeType", attackRangeType);
  row.Read("attackRangeValue", attackRangeValue);
  row.Read("alertDistance", alertDistance);
  autoLockTarget = true;
  row.Read("ammoCost", ammoCost);
  row.ReadList("effectIDs", effectIDs, TableRow::Empty::Keep);
  row.ReadRecords("statusEffects", statusEffects, &StatusEffectInfo::Parse);
  row.ReadArray("efficiencies", efficiencies);
}

void SkillInitiativeData::Reset() {
  static const SkillInitiativeData defaultData;
  CopyFrom(defaultData);
}

void SkillBasicData::From(const TableRow& row) {
  int32_t number = 0;
  row.Read("skillID", skillID);
  row.Read("stateName", stateName);
  row.Read("skillMask", skillMask);
  row.Read("attackType", number);
  attackType = AttackTypeConverter::From(number);
  row.Read("attackSkillType", number = 0);
  attackSkillType = SkillTypeConverter::From(number);
  row.Read("forceCast", forceCast);
  row.Read("cdAdjustable", cdAdjustable);
  dialogueTexts = row.Pieces("dialogueTexts", TableRow::Empty::Skip);
  extraAudioInfos.clear();
}

bool SkillPassiveData::EffectInfo::From(const std::string& element, int32_t defaultLevel) {
  const std::vector<std::string> parts = SplitParts(element);
  effectName = parts[0];
  level = parts.size() > 1 ? engine::ParseInt32(parts[1]) : defaultLevel;
  return !effectName.empty() && level > 0;
}

void SkillPassiveData::From(const TableRow& row) {
  row.Read("skillID", skillID);
  row.Read("level", level);
  row.ReadRecords("statusEffects", statusEffects,
                  [this](EffectInfo& info, const std::string& piece) { return info.From(piece, level); });
}

void SkillModeData::From(const TableRow& row) {
  row.Read("projectileEfficiencyBonus", projectileEfficiencyBonus);
  row.Read("efficiencyBonus", efficiencyBonus);
  row.Read("spRequirementBonus", spRequirementBonus);
  row.ReadList("effectIDs", effectIDs, TableRow::Empty::Keep);
  row.ReadList("projectileEffectIDs", projectileEffectIDs, TableRow::Empty::Keep);
}

void AttackEffectItem::From(const TableRow& row) {
  row.Read("effectID", id);
  row.Read("turnAround", turnAround);
  row.Read("attackFlinch", attackFlinch);
  row.Read("attackFlinchTime", attackFlinchTime);
  row.Read("statusEffectName", statusEffectName);
  row.Read("statusEffectTime", statusEffectTime);
  row.Read("statusEffectLevel", statusEffectLevel);
  row.Read("statusEffectProbability", statusEffectProbability);
  row.Read("statusEffectProbabilityAtBack", statusEffectProbabilityAtBack);
  row.Read("applyStatusEffectByDir", applyStatusEffectByDir);
  row.Read("backDamageBonus", backDamageBonus);
  row.Read("nextStateName", nextStateName);
  row.Read("deadStateName", deadStateName);
}

void SkillAIData::From(const TableRow& row) {
  row.Read("skillID", skillID);
  row.Read("shapType", shapType);
  row.Read("needTarget", needTarget);
  row.Read("minDistance", minDistance);
  row.Read("maxDistance", maxDistance);
  std::string text;
  row.Read("hpLessThan", text);
  checkHP = !text.empty() && row.Guard("hpLessThan", [&] { hpLessThan = engine::ParseFloat(text); });
  if (!checkHP) hpLessThan = 0;
  noBuffs = row.Pieces("noBuffs", TableRow::Empty::Skip);
  row.ReadRecords("distanceByStrategyLevels", distanceByStrategyLevels,
                  [](DistanceInfo& info, const std::string& piece) {
                    const std::vector<std::string> parts = SplitParts(piece);
                    if (parts.size() > 1) info.min = engine::ParseFloat(parts[0]);
                    info.max = engine::ParseFloat(parts[parts.size() > 1 ? 1 : 0]);
                    return true;
                  });
}

}  // namespace battle
