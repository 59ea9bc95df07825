// Readers of the status effects' tables, and of the short texts in which other rows name status effects.
#include "battle/data/BuffForEffectStateData.h"
#include "battle/data/StageRandomEffectData.h"
#include "battle/data/StatusEffectData.h"
#include "battle/data/StatusEffectShowData.h"
#include "engine/base/Log.h"

namespace battle {

// "10~1~Burn" gives start frame 10, `autoRemove` true and the effect "Burn". The fields are set
// only after the number of parts is checked, so a rejected text changes nothing.
bool StatusEffectInfo::Parse(const std::string& s) {
  const std::vector<std::string> parts = SplitParts(s);
  if (parts.size() != 3) {
    engine::Log::Error(
        "Invlid skill status effect {0}, it should be formatted as 'StartFrame~AutoRemove~EffectName'", s);
    return false;
  }
  startFrame = engine::ParseInt32(parts[0]);
  autoRemove = engine::ParseInt32(parts[1]) != 0;
  effectName = parts[2];
  return true;
}

// "Burn~0.5~12~1" gives efficiency 0.5, effect id 12 and `autoRemove` true. Without the fourth
// part, or with a number other than 1 there, `autoRemove` is false; StatusEffectInfo instead takes
// any number but 0 as true.
bool StatusEffectBonusEffect::Parse(const std::string& str) {
  const std::vector<std::string> parts = SplitParts(str);
  if (parts.size() < 3) return false;
  statusEffectName = parts[0];
  if (statusEffectName.empty()) return false;
  bonusEfficiency = engine::ParseFloat(parts[1]);
  bonusEffectID = engine::ParseInt32(parts[2]);
  autoRemove = parts.size() > 3 && engine::ParseInt32(parts[3]) == 1;
  return true;
}

bool BuffTimeBonus::From(const std::string& str) {
  const std::vector<std::string> parts = SplitParts(str);
  if (parts.size() != 2) {
    engine::Log::Error("Invalid buff time bonus {0}, it should be formatted as 'buffName~timeBonus'", str);
    return false;
  }
  // The bonus is written as the raw integer of the fixed-point number, not as a decimal.
  timeBonus = LFloat::FromRaw(engine::ParseInt64(parts[1]));
  buffName = parts[0];
  return true;
}

bool AttackBoxBuffInfo::Parse(const std::string& text) {
  const std::vector<std::string> parts = SplitParts(text);
  if (parts.size() < 2) return false;
  // The number is the enum's value: "0~Burn" gives the effect to the attacker, "1~Burn" to the
  // defender.
  targetType = static_cast<TargetType>(engine::ParseInt32(parts[0]));
  effectName = parts[1];
  return true;
}

namespace {

// A text without a name is passed over quietly with false, but a name without a bonus is an error
// in the table and throws. Unlike in BuffTimeBonus, the bonus is a decimal, as in "Burn~0.2".
bool ParseTimeBonus(TimeBonusBuffData& data, const std::string& text) {
  const std::vector<std::string> parts = SplitParts(text);
  if (parts[0].empty()) return false;
  if (parts.size() < 2) throw engine::ConversionError("\"" + text + "\" has no bonus");
  data = {parts[0], engine::ParseFloat(parts[1])};
  return true;
}

// Joins the pieces of a list without a separator, so "A" and "B" become "AB"; a list without
// pieces gives an empty text.
std::string JoinPieces(const TableRow& row, std::string_view key) {
  std::string joined;
  for (const std::string& piece : row.Pieces(key, TableRow::Empty::Skip)) joined += piece;
  return joined;
}

}  // namespace

void StatusEffectData::From(const TableRow& row) {
  using Self = StatusEffectData;
  row.Read<&Self::name, &Self::level, &Self::specifiedLevelBuff, &Self::time, &Self::logicCooldownTime,
           &Self::triggerRatio, &Self::maxTriggerTimes, &Self::changeHP, &Self::changeXP, &Self::changeGold,
           &Self::changeSP, &Self::changeTP, &Self::minHP, &Self::damageCounteraction>(*this);
  // The enhancement picks its own values from the same row.
  enhancement.From(row);
  row.Read<&Self::attrConValueHP, &Self::attrConValueSP, &Self::attrConValueTP, &Self::attrActValueHP,
           &Self::attrActValueSP, &Self::attrActValueTP, &Self::creatrueID, &Self::continueTime,
           &Self::followTargetCoefficient, &Self::duoAmmoCoefficient>(*this);
  // Both are factors for which 0 stands for "not given" and becomes 1, which changes nothing. A
  // table therefore can't ask for a factor of 0. followRatio, read further down, gets no such
  // default and stays 0.
  for (LFloat* const factor : {&followTargetCoefficient, &duoAmmoCoefficient}) {
    if (*factor == LFloat::zero) *factor = LFloat::one;
  }
  int32_t shown = 0;
  row.Read("showForEnemy", shown);
  // Only 1 shows the effect for enemies; other numbers count as no.
  showForEnemy = shown == 1;
  row.Read<&Self::followRatio>(*this);
  row.ReadList("puppetIDs", puppetIDs, TableRow::Empty::Keep);
  row.ReadRecords("extraBuffTimeBonus", extraBuffTimeBonus, ParseTimeBonus);
  extraImmnueBuffs = row.Pieces("extraImmnueBuffs", TableRow::Empty::Keep);
  row.ReadList("buffDamages", buffDamages, TableRow::Empty::Keep);
}

void StatusEffectShowData::From(const TableRow& row) {
  using Self = StatusEffectShowData;
  row.Read<&Self::name, &Self::showName, &Self::icon, &Self::headFX, &Self::buffTagIcon, &Self::hudFontSize,
           &Self::visOnBattleCharInfo, &Self::visOnHeadInfo, &Self::visOnHud, &Self::visOnBuffTag,
           &Self::damageStatus>(*this);
  hudName = JoinPieces(row, "hudSymCodeNames");
  hudIcon = JoinPieces(row, "hudSymCodeIcons");
  // The icons come before the name, and both must be joined by now: icons "A" and "B" with the
  // name "C" give "ABC".
  hudIconName = hudIcon + hudName;
}

void BuffForEffectStateData::From(const TableRow& row) {
  using Self = BuffForEffectStateData;
  row.Read<&Self::requiredBuff, &Self::targetType, &Self::effectName, &Self::effectLevel>(*this);
  // StatusEffectDataManager searches these two lists to find the rules for a puppet or projectile,
  // so a rule with both empty is never found.
  row.ReadArray("affectPuppets", affectPuppets);
  row.ReadArray("affectProjectiles", affectProjectiles);
}

void StageRandomEffectData::From(const TableRow& row) {
  using Self = StageRandomEffectData;
  // Despite its name, `isLoop` is an enum, with Once as 0 and Loop as 1; `interval` matters only
  // for Loop.
  row.Read<&Self::name, &Self::level, &Self::targetType, &Self::isLoop, &Self::interval,
           &Self::awayThreshold>(*this);
}

}  // namespace battle
