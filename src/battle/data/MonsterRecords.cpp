// Readers of the monster tables.
#include "battle/data/MonsterBonusInfo.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/MonsterSkillData.h"
#include "battle/data/MonsterTables.h"

namespace battle {

void BaseFXConfig::From(const TableRow& row) {
  row.Read("configID", configID);
  row.Read("fxName", fxName);
  row.Read("bone", bone);
  int32_t number = 0;
  row.Read("grounded", number);
  grounded = number == 1;
  bindType = bone.empty() ? FXBindType::Actor : FXBindType::Bone;
}

void MonsterData::From(const TableRow& row) {
  row.Read("monsterID", monsterID);
  row.Read("tag", tag);
  row.Read("prefab", prefab);
  row.Read("heroID", heroID);
  row.Read("heroMoveSpeed", heroMoveSpeed);
  row.Read("gender", gender);
  row.Read("name", name);
  row.Read("fxClass", fxClass);
  row.Read("armorRecoveryTime", armorRecoveryTime);
  row.Read("bossValue", bossValue);
  row.Read("buffResistID", buffResistID);
  row.Read("buffImmuneID", buffImmuneID);
  row.Read("description", description);
  row.Read("icon", icon);
  row.ReadList("skillIDs", skillIDs, TableRow::Empty::Skip);
  row.ReadVector("fxScale", fxScale);
  row.ReadName("race", race);
  row.ReadName("weight", weight);
  for (const std::string& configID : row.Pieces("baseFXConfigs", TableRow::Empty::Skip)) {
    if (const BaseFXConfig* config = MonsterDataManager::GetMonsterBaseFXConfig(configID))
      baseFXs.push_back(config);
  }
  row.ReadRecords("buffTimeBonuses", buffTimeBonuses, &BuffTimeBonus::From);
}

void MonsterSkillData::From(const TableRow& row) {
  int32_t number = 0;
  row.Read("monsterID", monsterID);
  row.Read("stateName", stateName);
  row.Read("hitBlood", hitBlood);
  row.Read("hitBloodHPRatio", hitBloodHPRatio);
  row.Read("attackType", number);
  attackType = AttackTypeConverter::From(number);
  row.Read("attackSkillType", number = 0);
  attackSkillType = SkillTypeConverter::From(number);
  row.ReadArray("efficiencies", efficiencies);
  row.ReadList("effectIDs", effectIDs, TableRow::Empty::Keep);
  row.ReadList("tpDamages", tpDamages, TableRow::Empty::Keep);
  row.ReadList("projectileTPDamages", projectileTPDamages, TableRow::Empty::Keep);
  row.ReadList("buffDamages", buffDamages, TableRow::Empty::Keep);
  std::string text;
  row.Read("attackBoxBuffInfo", text);
  row.Guard("attackBoxBuffInfo", [&] { attackBoxBuffInfo.Parse(text); });
  row.ReadList("projectileBuffDamages", projectileBuffDamages, TableRow::Empty::Keep);
  row.ReadList("projectileEfficiencies", projectileEfficiencies, TableRow::Empty::Keep);
  row.ReadList("projectileEffectIDs", projectileEffectIDs, TableRow::Empty::Keep);
  row.ReadRecords("statusEffects", statusEffects, &StatusEffectInfo::Parse);
  row.ReadRecords("statusEffectBonusEffects", statusEffectBonusEffects, &StatusEffectBonusEffect::Parse);
  row.ReadRecords("statusEffectAgainstBonusEffects", statusEffectAgainstBonusEffects,
                  &StatusEffectBonusEffect::Parse);
}

void AttrData::From(const TableRow& row) {
  constexpr std::string_view levelRoot = "level";
  row.Read("tag", tag);
  values.clear();
  row.GetTable()->ForEach([&](const engine::Value& key, const engine::Value& value) {
    const auto* name = key.Find<std::string>();
    const auto* text = value.Find<std::string>();
    const bool isEmpty = text && text->empty();
    if (name && name->starts_with(levelRoot) && !isEmpty) {
      row.Guard(*name, [&] {
        float number = 0;
        row.Read(*name, number);
        values[engine::ParseInt32(std::string_view(*name).substr(levelRoot.size()))] = number;
      });
    }
    return true;
  });
}

void MonsterBuffImmuneData::From(const TableRow& row) {
  row.Read("buffImmuneID", buffImmuneID);
  buffs = row.Pieces("buffs", TableRow::Empty::Skip);
}

void MonsterHeroCorrectionData::From(const TableRow& row) {
  row.Read("heroID", heroID);
  row.Read("hpFactor", hpFactor);
  row.Read("attackFactor", attackFactor);
}

void DifficultyBonusInfo::From(const TableRow& row) {
  row.Read("hpBonus", monHPBonus);
  row.Read("attBonus", monAttBonus);
  row.Read("defBonus", monDefBonus);
  row.Read("armorBonus", monArmorBonus);
}

void MonsterBonusInfo::From(const DifficultyBonusInfo& info) {
  *this = {info.monHPBonus, info.monAttBonus, info.monDefBonus, info.monArmorBonus};
}

}  // namespace battle
