/*
 * Stores what scripts supply about monsters and joins it on request. Data that doesn't depend on
 * the level sits in one record per monster, while attributes are kept apart by tag and level.
 * GetMonsterData brings them together by writing the attributes of the wanted level into the
 * monster's record. Records also point into the tables of base effects and buff immunities, so
 * these tables have to live as long as the records are used.
 */
#include "battle/data/MonsterDataManager.h"

#include "battle/data/DataTable.h"
#include "core/MathHelper.h"

namespace battle {
namespace {

DataTable<int32_t, MonsterData> monsterDataMap(
    "monster", [](const MonsterData& row) { return row.monsterID; },
    "Duplicated monster data for monsterID: [{0}]");
// The key's string_view points into the record's own `stateName`, so that text must neither change
// nor move while the key is in use.
DataTable<std::pair<int32_t, std::string_view>, MonsterSkillData> monsterSkillMap(
    "monster skill",
    [](const MonsterSkillData& row) { return std::pair(row.monsterID, std::string_view(row.stateName)); },
    "Duplicated monster skill data. monsterID = [{0}], stateName = [{1}]");
DataTable<int32_t, MonsterBuffImmuneData> monsterBuffImmuneMap(
    "monster buff immune", [](const MonsterBuffImmuneData& row) { return row.buffImmuneID; },
    "Duplicated monster buff immune data for buffImmuneID: [{0}]");
DataTable<int32_t, MonsterHeroCorrectionData> monsterHeroMap(
    "monster hero correction", [](const MonsterHeroCorrectionData& row) { return row.heroID; },
    "Duplicated monster hero correction config data: [{0}]");
DataTable<std::string_view, BaseFXConfig> baseFXConfigMap(
    "monster base FX", [](const BaseFXConfig& row) { return std::string_view(row.configID); },
    "Duplicated monster base FX config data: [{0}]");
// Attributes by tag, then by level.
std::unordered_map<std::string, std::unordered_map<int32_t, MonsterAttrData>> monsterAttrMap;

// Fills one attribute, chosen by the member pointer, for every tag and level in the table. The six
// attribute tables can come in any order, since each writes only its own field.
template <class T>
void InitAttribute(const engine::ScriptTable& lt, const char* name, T MonsterAttrData::*attribute) {
  int64_t number = 0;
  for (const engine::ScriptTable& table : CommonExtern::GetArrayEnumerator(lt)) {
    AttrData row;
    row.From(TableRow(table, name, ++number));
    for (const auto& [level, value] : row.values) {
      // Fractions are rounded down: 12.7 is stored as 12.
      const int32_t whole = Lockstep::Math::MathHelper::FloorToInt(value);
      // The first attribute to arrive creates the entry for its tag and level. If a level is
      // missing from the other tables, it is still found later, with their integer attributes at
      // 0.
      T& stored = monsterAttrMap[row.tag][level].*attribute;
      if constexpr (std::is_same_v<T, LFloat>) {
        // The table gives the fixed-point number in raw units: 250 becomes the raw value 250, not
        // the number 250.
        stored = LFloat::FromRaw(whole);
      } else {
        stored = whole;
      }
    }
  }
}

// Searches with find, because operator[] would add an empty entry for an unknown tag or level,
// which would then pass for a configured one.
const MonsterAttrData* FindAttributes(const std::string& tag, int32_t level) {
  const auto levels = monsterAttrMap.find(tag);
  if (levels == monsterAttrMap.end()) return nullptr;
  const auto found = levels->second.find(level);
  return found == levels->second.end() ? nullptr : &found->second;
}

}  // namespace

void MonsterDataManager::InitMonsterBaseFXConfigs(const engine::ScriptTable& lt) {
  baseFXConfigMap.Fill(lt);
}
void MonsterDataManager::InitMonsterData(const engine::ScriptTable& lt) {
  monsterDataMap.Fill(lt);
}
void MonsterDataManager::InitMonsterBuffImmune(const engine::ScriptTable& lt) {
  monsterBuffImmuneMap.Fill(lt);
}
void MonsterDataManager::InitMonsterSkillData(const engine::ScriptTable& lt) {
  monsterSkillMap.Fill(lt);
}
void MonsterDataManager::InitMonsterHeroCorrectData(const engine::ScriptTable& lt) {
  monsterHeroMap.Fill(lt);
}
void MonsterDataManager::InitMonsterDataArmor(const engine::ScriptTable& lt) {
  InitAttribute(lt, "monster armor", &MonsterAttrData::basicArmor);
}
void MonsterDataManager::InitMonsterDataHP(const engine::ScriptTable& lt) {
  InitAttribute(lt, "monster HP", &MonsterAttrData::basicHP);
}
void MonsterDataManager::InitMonsterDataAttack(const engine::ScriptTable& lt) {
  InitAttribute(lt, "monster attack", &MonsterAttrData::basicAttack);
}
void MonsterDataManager::InitMonsterDataDefence(const engine::ScriptTable& lt) {
  InitAttribute(lt, "monster defence", &MonsterAttrData::basicDefence);
}
void MonsterDataManager::InitMonsterDatCrit(const engine::ScriptTable& lt) {
  InitAttribute(lt, "monster crit", &MonsterAttrData::basicCrit);
}
void MonsterDataManager::InitMonsterDatCritResist(const engine::ScriptTable& lt) {
  InitAttribute(lt, "monster crit resist", &MonsterAttrData::basicCritResist);
}

// Every call for a monster returns the same pointer. If level 3 has 500 HP and level 4 has 650, a
// pointer obtained for level 3 reads 650 once level 4 has been requested.
const MonsterData* MonsterDataManager::GetMonsterData(int32_t monsterID, int32_t level) {
  MonsterData* const monster = monsterDataMap.Find(monsterID);
  if (!monster) {
    engine::Log::Error("No data config for monsterID: [{0}]", monsterID);
    return nullptr;
  }
  // Looked up on each request, so the immunity table may be filled after the monster table.
  // Without an entry the pointer stays as it was, which is null at first.
  if (const auto* immune = monsterBuffImmuneMap.Find(monster->buffImmuneID))
    monster->immnueBuffs = &immune->buffs;
  const MonsterAttrData* const attributes = FindAttributes(monster->tag, level);
  // Checked before the copy, so an unknown level leaves the attributes of the previous request in
  // the record.
  if (!attributes) {
    engine::Log::Error("No attr config for monster: [tag = {0}, level = {1}]", monster->tag, level);
    return nullptr;
  }
  // The cast restricts the copy to the attributes; the ID, tag, prefab and the rest stay.
  static_cast<MonsterAttrData&>(*monster) = *attributes;
  // The same for every monster and level, and not read from a table.
  monster->maxSP = 100;
  return monster;
}

const MonsterSkillData* MonsterDataManager::GetMonsterSkillData(int32_t monsterID,
                                                                const std::string& stateName) {
  // A monster ID of 0 or an empty state name counts as no entry and skips the search.
  return monsterID == 0 || stateName.empty() ? nullptr : monsterSkillMap.Find({monsterID, stateName});
}
const BaseFXConfig* MonsterDataManager::GetMonsterBaseFXConfig(const std::string& configID) {
  return baseFXConfigMap.Find(configID);
}
// Needs no level, so unlike GetMonsterData it leaves the shared record unchanged, and it logs
// nothing for an unknown monster.
const std::string* MonsterDataManager::GetMonsterPrefab(int32_t monsterID) {
  const MonsterData* const monster = monsterDataMap.Find(monsterID);
  return monster ? &monster->prefab : nullptr;
}
const std::vector<const BaseFXConfig*>* MonsterDataManager::GetMonsterBaseFXs(int32_t monsterID) {
  const MonsterData* const monster = monsterDataMap.Find(monsterID);
  // Null means an unknown monster, whereas an empty list means a known one without base effects.
  return monster ? &monster->baseFXs : nullptr;
}
const MonsterHeroCorrectionData* MonsterDataManager::GetMonsterHeroCorrectionData(int32_t heroID) {
  return monsterHeroMap.Find(heroID);
}

void MonsterDataManager::PreloadMonsterPlayer(engine::SceneObject* monObj, const std::string& monType,
                                              const Completed& cb) {
  // Without an installed function `cb` is not called either, so a caller must not count on it to
  // continue.
  if (preloadMonsterPlayer) preloadMonsterPlayer(monObj, monType, cb);
}
void MonsterDataManager::SetupMonsterPlayer(engine::SceneObject* monObj, const engine::ScriptTable& args) {
  if (setupMonsterPlayer) setupMonsterPlayer(monObj, args);
}

// Monster records point into the effect and immunity tables, so those must not be emptied while
// the records stay in use. Pointers from the getters end here too.
void MonsterDataManager::Clear() {
  monsterDataMap.Clear();
  monsterSkillMap.Clear();
  monsterBuffImmuneMap.Clear();
  monsterHeroMap.Clear();
  baseFXConfigMap.Clear();
  monsterAttrMap.clear();
  preloadMonsterPlayer = {};
  setupMonsterPlayer = {};
}

}  // namespace battle
