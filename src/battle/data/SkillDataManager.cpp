/*
 * Keeps skill tables filled from script data, along with a cache per player that maps state names,
 * attack indices and slots to a skill ID and level. A lookup first turns its name or index into
 * such a pair through the cache, then copies the matching table row into the caller's object.
 * Basic data has to be filled before initiative data and before any player's loadout, because both
 * read it while loading. Some answers come from script callbacks and are remembered in the same
 * cache, so clearing it makes the scripts be asked again.
 */
#include "battle/data/SkillDataManager.h"

#include <cmath>

#include "battle/data/DataTable.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {
namespace {

using engine::Log;
using engine::ScriptTable;
using SkillKey = SkillDataManager::SkillKey;
using SkillLevel = std::pair<int32_t, int32_t>;

DataTable<int32_t, SkillBasicData> skillBasicDataMap(
    "skill basic", [](const SkillBasicData& row) { return row.skillID; },
    "Duplicated skill basic data. skillID = {0}");
// Keyed by skill and level together, so levels 1 and 2 of skill 7 are two separate rows, not
// duplicates.
DataTable<SkillLevel, SkillInitiativeData> skillInitiativeDataMap(
    "skill initiative", [](const SkillInitiativeData& row) { return SkillLevel(row.skillID, row.level); },
    "Duplicated skill initiative data. skillID = {0}, level = {1}");
DataTable<SkillLevel, SkillPassiveData> skillPassiveDataMap(
    "skill passive", [](const SkillPassiveData& row) { return SkillLevel(row.skillID, row.level); },
    "Duplicated skill passive data. skillID = {0}, level = {1}");
DataTable<int32_t, AttackEffectItem> attackEffectItemMap(
    "attack effect", [](const AttackEffectItem& row) { return row.id; },
    "Duplicated attack effect data. effectID = {0}");
DataTable<int32_t, SkillAIData> skillAIDataMap(
    "skill AI", [](const SkillAIData& row) { return row.skillID; },
    "Duplicated skill passive data. skillID = {0}");

// Keyed by player ID. References to an element survive the adding of other players, but not a
// clear.
std::unordered_map<int32_t, SkillDataManager::SkillCache> playerSkillCache;

// Caches one list of skills that a player has equipped.
void ApplyLoadout(SkillDataManager::SkillCache& cache, const ScriptTable& list) {
  // Counts every element of this list from zero, including those skipped below, so a bad entry
  // leaves a gap instead of shifting the skills after it. The count restarts for each list.
  int32_t position = -1;
  for (const ScriptTable& element : CommonExtern::GetArrayEnumerator(list)) {
    ++position;
    const TableRow row(element, "player skill", position + 1);
    SkillKey skill;
    skill.From(row);
    // The state name exists only in the basic data, so a skill without a basic row can't be
    // entered under its name and is left out altogether.
    const SkillBasicData* const basic = SkillDataManager::GetSkillBasicData(skill.skillID);
    if (!basic) {
      Log::Error("no SkillBasicData skillID: {0}", skill.skillID);
      continue;
    }
    // Binds to the element stored in the map, not to the local copy, because the index maps below
    // keep its address. Those pointers hold only while that element exists, so the maps of one
    // cache must be emptied together.
    const SkillKey& key = cache.skillIDToSkillKey[skill.skillID] = skill;
    cache.skillNameToSkillID[basic->stateName] = skill.skillID;
    cache.skillNameToSkillLevel[basic->stateName] = skill.level;

    // These flags, not the name of the list, decide which index map gets the skill. If both are
    // set, isAttack wins.
    bool isAttack = false, isRunAttack = false;
    row.Read("isAttack", isAttack);
    row.Read("isRunAttack", isRunAttack);
    if (isAttack) {
      // Attack and run attack indices start at 1, while slots start at 0. The third element of a
      // list has position 2, so it becomes attack index 3 or slot 2.
      cache.attackIndexToInfo[position + 1] = &key;
    } else if (isRunAttack) {
      cache.runAttackIndexToInfo[position + 1] = &key;
    } else {
      cache.skillSlotIndexToInfo[position] = &key;
    }
  }
}

// Logs `missing` at the first request for an index that was never set.
bool GetByIndex(std::unordered_map<int32_t, const SkillKey*>& infos, int32_t index, SkillInitiativeData& data,
                const char* missing) {
  // A missing index is stored as null, which is what limits the error to one report. A request
  // without a message stores it too, so later requests for that index also stay quiet. Loading a
  // loadout can still replace the null with a real key.
  const auto [found, isNew] = infos.try_emplace(index, nullptr);
  if (isNew && missing) Log::Error(missing, index);
  const SkillKey* const key = found->second;
  return key && SkillDataManager::GetSkillInitiativeData(key->skillID, key->level, data);
}

// Asks the scripts once for each key. Looks the cache up again afterwards, since the scripts may have cleared
// it.
template <class T, class Ask>
const std::optional<T>& AskOnce(
    const PlayerData& player,
    std::unordered_map<int32_t, std::optional<T>> SkillDataManager::SkillCache::*answers, int32_t key,
    const Ask& ask) {
  // Both the map and this reference may be gone once the scripts have run, so `known` must not be
  // used after the call to `ask`.
  const auto& known = SkillDataManager::GetSkillCacheByPlayerID(player.playerID).*answers;
  if (const auto found = known.find(key); found != known.end()) return found->second;
  const auto table = ask(key, player.luaData).template To<ScriptTable>();
  std::optional<T>& answer = (SkillDataManager::GetSkillCacheByPlayerID(player.playerID).*answers)[key];
  if (table) {
    answer.emplace().From(TableRow(table, "skill", key));
  } else {
    // An empty optional is stored as an answer in its own right: the scripts had nothing for this
    // key and aren't asked again until the cache is reset or cleared.
    answer.reset();
  }
  return answer;
}

}  // namespace

void SkillDataManager::SkillKey::From(const TableRow& row) {
  using Self = SkillKey;
  row.Read<&Self::skillID, &Self::level>(*this);
}

void SkillDataManager::InitBasicData(const ScriptTable& lt) {
  skillBasicDataMap.Fill(lt);
}
// Needs InitBasicData to have run. The shared fields are copied into each level's row here, so
// basic data filled later doesn't reach rows already loaded. A row without basic data keeps its
// own values.
void SkillDataManager::InitInitiativeData(const ScriptTable& lt) {
  skillInitiativeDataMap.Fill(lt, [](SkillInitiativeData& row) {
    const SkillBasicData* const basic = GetSkillBasicData(row.skillID);
    if (!basic) return;
    row.stateName = basic->stateName;
    row.skillMask = basic->skillMask;
    row.forceCast = basic->forceCast;
    row.cdAdjustable = basic->cdAdjustable;
  });
}
void SkillDataManager::InitAttackEffectItems(const ScriptTable& lt) {
  attackEffectItemMap.Fill(lt);
}
void SkillDataManager::InitPassiveData(const ScriptTable& lt) {
  skillPassiveDataMap.Fill(lt);
}
void SkillDataManager::InitAIData(const ScriptTable& lt) {
  skillAIDataMap.Fill(lt);
}

// Adds to whatever the cache already holds: entries with the same key are overwritten and the rest
// stay. A list that is absent is skipped. Basic data must be loaded first.
void SkillDataManager::InitPlayerSkillCache(int32_t playerID, const ScriptTable& lt) {
  SkillCache& cache = GetSkillCacheByPlayerID(playerID);
  const TableRow loadout(lt, "player skills", playerID);
  for (const char* name : {"skillIDs", "attackIDs", "runAttackIDs"}) {
    if (const ScriptTable list = loadout.Sub(name).GetTable()) ApplyLoadout(cache, list);
  }
}
// Merges the new loadout into the old one, so skills no longer listed remain, as do remembered
// script answers. Use ResetPlayerSkillCache to drop them.
void SkillDataManager::RefreshPlayerSkillCache(int32_t playerID, const ScriptTable& lt) {
  InitPlayerSkillCache(playerID, lt);
}
void SkillDataManager::ResetPlayerSkillCache(int32_t playerID, const ScriptTable& lt) {
  // Replaces the whole cache, so the index maps lose their pointers along with the keys they point
  // to, and remembered script answers go too.
  GetSkillCacheByPlayerID(playerID) = {};
  InitPlayerSkillCache(playerID, lt);
}
void SkillDataManager::ClearPlayerSkillCache() {
  playerSkillCache.clear();
}
// Creates an empty cache for an unknown player, so callers needn't check for one, but even a plain
// lookup may insert.
SkillDataManager::SkillCache& SkillDataManager::GetSkillCacheByPlayerID(int32_t playerID) {
  return playerSkillCache[playerID];
}

const SkillInitiativeData* SkillDataManager::FindSkillInitiativeData(int32_t skillID, int32_t level) {
  return skillInitiativeDataMap.Find({skillID, level});
}
const SkillBasicData* SkillDataManager::GetSkillBasicData(int32_t skillID) {
  return skillBasicDataMap.Find(skillID);
}
const SkillBasicData* SkillDataManager::GetSkillBasicData(const std::string& skillStateName,
                                                          const PlayerData& player) {
  const int32_t skillID = GetSkillID(skillStateName, player);
  return skillID > 0 ? GetSkillBasicData(skillID) : nullptr;
}
const SkillPassiveData* SkillDataManager::GetSkillPassiveData(int32_t skillID, int32_t level) {
  return skillPassiveDataMap.Find({skillID, level});
}
const SkillAIData* SkillDataManager::GetSkillAIData(int32_t skillID) {
  return skillAIDataMap.Find(skillID);
}
const SkillAIData* SkillDataManager::GetSkillAIData(const std::string& skillStateName,
                                                    const PlayerData& player) {
  return GetSkillAIData(GetSkillID(skillStateName, player));
}
const AttackEffectItem* SkillDataManager::GetAttackEffectItem(int32_t effectID) {
  return attackEffectItemMap.Find(effectID);
}

// Returns 0 for an unknown name and stores that 0, so the error is logged once per player and name
// until a loadout supplies the ID.
int32_t SkillDataManager::GetSkillID(const std::string& skillStateName, const PlayerData& player) {
  auto& ids = GetSkillCacheByPlayerID(player.playerID).skillNameToSkillID;
  const auto [found, isNew] = ids.try_emplace(skillStateName, 0);
  if (isNew) {
    Log::Error("player:{0} GetSkillID skillStateName:{1} no skillID. you can write in attackInfo(skillID)",
               player.playerID, skillStateName);
  }
  return found->second;
}

// Returns false and leaves `data` untouched when there is no row. An ID or level of 0, which the
// lookups by name use for "unknown", is turned away without another error.
bool SkillDataManager::GetSkillInitiativeData(int32_t skillID, int32_t level, SkillInitiativeData& data) {
  if (skillID <= 0 || level <= 0) return false;
  const SkillInitiativeData* const found = FindSkillInitiativeData(skillID, level);
  if (found) {
    data.CopyFrom(*found);
  } else {
    Log::Error("Cannot find skill initialive data for [{0}-{1}]", skillID, level);
  }
  return found;
}
// Uses the level the player has equipped. A skill that isn't in the cache, or has no positive
// level there, falls back to level 1, provided it has basic data.
bool SkillDataManager::GetSkillInitiativeData(int32_t skillID, const PlayerData& player,
                                              SkillInitiativeData& data) {
  const auto& keys = GetSkillCacheByPlayerID(player.playerID).skillIDToSkillKey;
  const auto key = keys.find(skillID);
  if (key != keys.end() && key->second.level > 0)
    return GetSkillInitiativeData(skillID, key->second.level, data);
  return GetSkillBasicData(skillID) && GetSkillInitiativeData(skillID, 1, data);
}
bool SkillDataManager::GetSkillInitiativeData(const std::string& skillStateName, const PlayerData& player,
                                              SkillInitiativeData& data) {
  const int32_t skillID = GetSkillID(skillStateName, player);
  if (skillID <= 0) return false;
  auto& levels = GetSkillCacheByPlayerID(player.playerID).skillNameToSkillLevel;
  // A level missing here is stored as 0, so it is reported once and the call below then returns
  // false.
  const auto [level, isNew] = levels.try_emplace(skillStateName, 0);
  if (isNew) {
    Log::Error(
        "GetSkillInitiativeData no level skillStateName:{0} no skillID. you can write in attackInfo(skillID)",
        skillStateName);
  }
  return GetSkillInitiativeData(skillID, level->second, data);
}

bool SkillDataManager::GetMonsterSkillData(int32_t skillID, SkillInitiativeData& data) {
  return GetSkillBasicData(skillID) && GetSkillInitiativeData(skillID, 1, data);
}
// Takes the first of the monster's skills with this state name, always at level 1. If that skill
// has no initiative row the result is false, and later skills aren't tried.
bool SkillDataManager::GetMonsterSkillData(const std::string& stateName, const MonsterData& monster,
                                           SkillInitiativeData& data) {
  for (const int32_t skillID : monster.skillIDs) {
    const SkillBasicData* const basic = GetSkillBasicData(skillID);
    if (basic && basic->stateName == stateName) return GetMonsterSkillData(skillID, data);
  }
  return false;
}

// `attackIndex` counts from 1. False means either that nothing is set at the index or that its
// skill has no data at that level.
bool SkillDataManager::GetAttackSkillData(int32_t attackIndex, const PlayerData& player,
                                          SkillInitiativeData& data, bool berror) {
  return GetByIndex(GetSkillCacheByPlayerID(player.playerID).attackIndexToInfo, attackIndex, data,
                    berror ? "GetAttackSkillData attackIndex:{0} no attackinfo, call programer" : nullptr);
}
bool SkillDataManager::GetRunAttackSkillData(int32_t index, const PlayerData& player,
                                             SkillInitiativeData& data, bool /*berror*/) {
  return GetByIndex(GetSkillCacheByPlayerID(player.playerID).runAttackIndexToInfo, index, data, nullptr);
}
// `slotIndex` counts from 0, unlike the attack indices.
bool SkillDataManager::GetEquippedSkillData(int32_t slotIndex, const PlayerData& player,
                                            SkillInitiativeData& data, bool berror) {
  return GetByIndex(GetSkillCacheByPlayerID(player.playerID).skillSlotIndexToInfo, slotIndex, data,
                    berror ? "GetEquippedSkillData slotIndex:{0} no attackinfo, call programer" : nullptr);
}
bool SkillDataManager::GetDodgeSkillData(int32_t dodgeType, const PlayerData& player,
                                         SkillInitiativeData& data) {
  // Returning before AskOnce keeps an unset callback from being remembered as an empty answer.
  if (!getDodgeSkillInfo) return false;
  const auto& key = AskOnce(player, &SkillCache::dodgeTypeToSkillInfo, dodgeType, getDodgeSkillInfo);
  return key && GetSkillInitiativeData(key->skillID, key->level, data);
}

const std::vector<SkillKey>& SkillDataManager::GetPassiveSkills(const PlayerData& player) {
  // Looks the list up afresh at each use, because the script call below may clear the cache and
  // leave an earlier reference dangling.
  const auto skills = [&]() -> std::vector<SkillKey>& {
    return GetSkillCacheByPlayerID(player.playerID).passiveSkillInfos;
  };
  // An empty list counts as not yet asked, so a player without passive skills causes a script call
  // every time.
  if (!skills().empty() || !script_slots::LuaFunctionHelper::GetPassiveSkillsInfo) return skills();
  const auto answer = script_slots::LuaFunctionHelper::GetPassiveSkillsInfo(player.luaData).To<ScriptTable>();
  if (answer) {
    for (const ScriptTable& skill : CommonExtern::GetArrayEnumerator(answer))
      skills().emplace_back().From(TableRow(skill, "passive skill"));
  }
  return skills();
}
int32_t SkillDataManager::GetMaxSPRequirementBySkillConfig(const PlayerData& player) {
  const auto& ask = script_slots::LuaFunctionHelper::GetMaxSPRequirementOfEquippedSkills;
  return ask ? ask(player.luaData).ToInt32() : 0;
}
bool SkillDataManager::TestBuffImmune(const std::string& buffID, const PlayerData& player) {
  return testBuffImmune && testBuffImmune(buffID, player.luaData).IsTrue();
}
LFloat SkillDataManager::GetBuffTimeBonus(const std::string& buffID, const PlayerData& player) {
  // The script returns the raw 64-bit form of the fixed-point number, not a whole number to
  // convert.
  return getBuffTimeBonus ? LFloat::FromRaw(getBuffTimeBonus(buffID, player.luaData).ToInt64())
                          : LFloat::zero;
}

// Changes `raw` in place, so call it once on a fresh copy: a second call would apply the bonuses
// again. Without a callback or an answer for the skill, nothing changes.
void SkillDataManager::CorrectSkillDataByMode(SkillInitiativeData& raw, const PlayerData& player) {
  if (!getSkillMode) return;
  const auto& known = AskOnce(player, &SkillCache::skillIDToModeData, raw.skillID, getSkillMode);
  if (!known) return;

  const SkillModeData& mode = *known;
  if (const float bonus = mode.spRequirementBonus; bonus != 0) {
    // The bonus is a fraction added to 1, and the cost is rounded up. A requirement of 50 with a
    // bonus of 0.25 gives 62.5, stored as 63.
    const float cost = (bonus + 1) * static_cast<float>(static_cast<int32_t>(raw.spRequirement));
    raw.spRequirement = engine::TruncateTo<int32_t>(std::ceil(cost));
  }
  if (const float bonus = mode.efficiencyBonus; bonus != 0) {
    for (LFloat& efficiency : raw.efficiencies) efficiency = efficiency * LFloat(bonus + 1);
  }
  // Effect IDs from the mode replace the skill's own list instead of extending it; an empty list
  // keeps the original.
  if (!mode.effectIDs.empty()) raw.effectIDs = mode.effectIDs;
  if (const float bonus = mode.projectileEfficiencyBonus; bonus != 0) {
    for (EncryptedFloat& efficiency : raw.projectileEfficiencies) efficiency = efficiency * (bonus + 1);
  }
  if (!mode.projectileEffectIDs.empty()) raw.projectileEffectIDs = mode.projectileEffectIDs;
}

// Also drops the callbacks, so until they are set again dodge lookups fail, no buff counts as
// immune, the time bonus is zero and mode corrections do nothing.
void SkillDataManager::Clear() {
  skillBasicDataMap.Clear();
  skillInitiativeDataMap.Clear();
  skillPassiveDataMap.Clear();
  attackEffectItemMap.Clear();
  skillAIDataMap.Clear();
  playerSkillCache.clear();
  SKILL_KEYS = {BattleKeyType::Skill};
  getSkillMode = getDodgeSkillInfo = getAttackSkillInfo = {};
  testBuffImmune = getBuffTimeBonus = getSkillIDByStateName = {};
  getMeleeBuff = getDamBuff = {};
  getDamOnByTargetBuffs = getDamByByTargetBuffs = getDamOnBySelfBuffs = getDamByBySelfBuffs = {};
}

}  // namespace battle
