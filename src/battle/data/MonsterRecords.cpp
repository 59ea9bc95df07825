// Readers of the monster tables.
#include "battle/data/MonsterBonusInfo.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/MonsterSkillData.h"
#include "battle/data/MonsterTables.h"

namespace battle {

// Two fields don't come straight from their columns: `grounded` is stored as a number, and
// `bindType` is derived from `bone`, so the bone has to be read first.
void BaseFXConfig::From(const TableRow& row) {
  using Self = BaseFXConfig;
  row.Read<&Self::configID, &Self::fxName, &Self::bone>(*this);
  int32_t number = 0;
  // Exactly 1 counts as grounded: 0 gives false, and so does 2.
  row.Read("grounded", number);
  grounded = number == 1;
  bindType = bone.empty() ? FXBindType::Actor : FXBindType::Bone;
}

void MonsterData::From(const TableRow& row) {
  using Self = MonsterData;
  row.Read<&Self::monsterID, &Self::tag, &Self::prefab, &Self::heroID, &Self::heroMoveSpeed, &Self::gender,
           &Self::name, &Self::fxClass, &Self::armorRecoveryTime, &Self::bossValue, &Self::buffResistID,
           &Self::buffImmuneID, &Self::description, &Self::icon>(*this);
  row.ReadList("skillIDs", skillIDs, TableRow::Empty::Skip);
  row.ReadVector("fxScale", fxScale);
  row.ReadName("race", race);
  row.ReadName("weight", weight);
  // Each ID is looked up in MonsterDataManager, so the base FX configs have to be loaded before
  // the monsters. An ID without a config is dropped, and the others keep their order.
  for (const std::string& configID : row.Pieces("baseFXConfigs", TableRow::Empty::Skip)) {
    if (const BaseFXConfig* config = MonsterDataManager::GetMonsterBaseFXConfig(configID))
      baseFXs.push_back(config);
  }
  row.ReadRecords("buffTimeBonuses", buffTimeBonuses, &BuffTimeBonus::From);
}

void MonsterSkillData::From(const TableRow& row) {
  using Self = MonsterSkillData;
  int32_t number = 0;
  row.Read<&Self::monsterID, &Self::stateName, &Self::hitBlood, &Self::hitBloodHPRatio>(*this);
  row.Read("attackType", number);
  attackType = AttackTypeConverter::From(number);
  // `number` still holds the attack type here. Zeroing it keeps that value from being taken for
  // the skill type.
  row.Read("attackSkillType", number = 0);
  attackSkillType = SkillTypeConverter::From(number);
  row.ReadArray("efficiencies", efficiencies);
  // Empty pieces are kept in these lists, so that a gap doesn't shift the values after it to a
  // lower index. MonsterData's `skillIDs` skips them instead.
  row.ReadList("effectIDs", effectIDs, TableRow::Empty::Keep);
  row.ReadList("tpDamages", tpDamages, TableRow::Empty::Keep);
  row.ReadList("projectileTPDamages", projectileTPDamages, TableRow::Empty::Keep);
  row.ReadList("buffDamages", buffDamages, TableRow::Empty::Keep);
  std::string text;
  row.Read("attackBoxBuffInfo", text);
  // The info is parsed from the cell's whole text, under the same column name.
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
  using Self = AttrData;
  constexpr std::string_view levelRoot = "level";
  row.Read<&Self::tag>(*this);
  values.clear();
  // The number of level columns isn't fixed, so all keys are walked. Keys that aren't strings or
  // don't start with "level" are passed over, and so are cells with empty text, which leave no
  // entry for their level.
  row.GetTable()->ForEach([&](const engine::Value& key, const engine::Value& value) {
    const auto* name = key.Find<std::string>();
    const auto* text = value.Find<std::string>();
    const bool isEmpty = text && text->empty();
    if (name && name->starts_with(levelRoot) && !isEmpty) {
      row.Guard(*name, [&] {
        float number = 0;
        row.Read(*name, number);
        // The digits after the five letters of "level" are the key: "3.5" in the column "level12"
        // becomes `values[12] = 3.5f`.
        values[engine::ParseInt32(std::string_view(*name).substr(levelRoot.size()))] = number;
      });
    }
    return true;
  });
}

void MonsterBuffImmuneData::From(const TableRow& row) {
  using Self = MonsterBuffImmuneData;
  row.Read<&Self::buffImmuneID>(*this);
  buffs = row.Pieces("buffs", TableRow::Empty::Skip);
}

void MonsterHeroCorrectionData::From(const TableRow& row) {
  using Self = MonsterHeroCorrectionData;
  row.Read<&Self::heroID, &Self::hpFactor, &Self::attackFactor>(*this);
}

void DifficultyBonusInfo::From(const TableRow& row) {
  row.Read("hpBonus", monHPBonus);
  row.Read("attBonus", monAttBonus);
  row.Read("defBonus", monDefBonus);
  row.Read("armorBonus", monArmorBonus);
}

// The values are matched by position, so their order must follow the fields of MonsterBonusInfo:
// HP, attack, defence, armor.
void MonsterBonusInfo::From(const DifficultyBonusInfo& info) {
  *this = {info.monHPBonus, info.monAttBonus, info.monDefBonus, info.monArmorBonus};
}

}  // namespace battle
