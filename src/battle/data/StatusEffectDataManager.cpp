/*
 * Holds the tables of status effects in storage local to this file and answers look-ups from it.
 * The Init functions fill it from script tables; effects, their display data and the stage's
 * random effects are then found by key, while the rules for puppets and projectiles are found by
 * scanning a list. Look-ups hand out pointers to the shared records instead of copies, so no such
 * pointer may be used after Clear.
 */
#include "battle/data/StatusEffectDataManager.h"

#include <algorithm>

#include "battle/data/DataTable.h"

namespace battle {
namespace {

using EffectKey = std::pair<std::string_view, int32_t>;

// Name and level together form the key, so "Burn" at levels 1 and 2 are two entries. The key only
// views the name inside the row, so the name of a stored row must not be changed.
DataTable<EffectKey, StatusEffectData> effectDataMap(
    "status effect", [](const StatusEffectData& row) { return EffectKey(row.name, row.level); },
    "Duplicated status effect data. name = {0}, level = {1}");
DataTable<std::string_view, StatusEffectShowData> effectShowMap(
    "status effect show", [](const StatusEffectShowData& row) { return std::string_view(row.name); },
    "Duplicated status effect show data. name = {0}");
DataTable<EffectKey, StageRandomEffectData> stageRandomEffectDataMap(
    "stage random effect", [](const StageRandomEffectData& row) { return EffectKey(row.name, row.level); },
    "Duplicated stageRandomEffect  data. name = {0}, level = {1}");
// A deque, because appending to it doesn't move the rules already stored, and callers hold
// pointers to them.
std::deque<BuffForEffectStateData> effectForStateDataList;

// Goes through all rules and appends those whose chosen list contains `wanted`. A rule that names
// it twice is still added once, and what `list` already holds stays.
template <class T>
void AppendRules(std::vector<T> BuffForEffectStateData::*affected, const T& wanted,
                 StatusEffectDataManager::Rules& list) {
  for (const BuffForEffectStateData& rule : effectForStateDataList) {
    if (std::ranges::count(rule.*affected, wanted)) list.push_back(&rule);
  }
}

}  // namespace

void StatusEffectDataManager::Init(const engine::ScriptTable& lt) {
  effectDataMap.Fill(lt);
}
void StatusEffectDataManager::InitShow(const engine::ScriptTable& lt) {
  effectShowMap.Fill(lt);
}
void StatusEffectDataManager::InitStagerandomEffect(const engine::ScriptTable& lt) {
  stageRandomEffectDataMap.Fill(lt);
}
// Adds to the rules already there, so filling the list anew needs Clear first. The row numbers
// start at 1 in each call.
void StatusEffectDataManager::InitEffectStateBuff(const engine::ScriptTable& lt) {
  int64_t number = 0;
  for (const engine::ScriptTable& table : CommonExtern::GetArrayEnumerator(lt))
    effectForStateDataList.emplace_back().From(TableRow(table, "effect state buff", ++number));
}

StatusEffectData* StatusEffectDataManager::GetStatusEffectData(const std::string& statusEffectName,
                                                               int32_t level) {
  StatusEffectData* const data = effectDataMap.Find({statusEffectName, level});
  // The record is shared, so the origin noted for the last character would still be there. Callers
  // must set buffType after their look-up, and another look-up of the same effect and level wipes
  // it again.
  if (data) data->assistData.Reset();
  return data;
}
const StatusEffectShowData* StatusEffectDataManager::GetStatusEffectShowData(
    const std::string& statusEffectName) {
  return effectShowMap.Find(statusEffectName);
}
const StageRandomEffectData* StatusEffectDataManager::GetStageRandomEffectData(const std::string& effectName,
                                                                               int32_t level) {
  return stageRandomEffectDataMap.Find({effectName, level});
}

void StatusEffectDataManager::GetEffectForStateDatasByPuppetID(int32_t puppetID, Rules& list) {
  AppendRules(&BuffForEffectStateData::affectPuppets, puppetID, list);
}
void StatusEffectDataManager::GetEffectForStateDatasByProjectileName(const std::string& projName,
                                                                     Rules& list) {
  AppendRules(&BuffForEffectStateData::affectProjectiles, projName, list);
}

void StatusEffectDataManager::Clear() {
  effectDataMap.Clear();
  effectShowMap.Clear();
  stageRandomEffectDataMap.Clear();
  effectForStateDataList.clear();
}

}  // namespace battle
