/*
 * Keeps what scripts hand over in static storage and gives it back by key: board texts in a table
 * of records, other script tables in two maps. A text for an NPC isn't stored but asked for
 * through a delegate that the scripts set.
 */
#include "battle/data/ScriptDataManagers.h"

#include <unordered_map>

#include "battle/data/DataTable.h"

namespace battle {
namespace {

struct GuideBoardText {
  std::string guideBoardID;
  std::string text;
  void From(const TableRow& row) {
    using Self = GuideBoardText;
    row.Read<&Self::guideBoardID, &Self::text>(*this);
  }
};
// The key is a view into the record's own `guideBoardID`, so that string must stay unchanged and
// in place while the table holds the record.
DataTable<std::string_view, GuideBoardText> textMap(
    "guide board", [](const GuideBoardText& row) { return std::string_view(row.guideBoardID); },
    "Duplicated guide board data for [{0}]");

using Records = std::unordered_map<std::string, engine::ScriptTable>;
Records database;
// A map of its own, so that one key can name both a record and an array.
Records databaseArray;

void Set(Records& records, const std::string& key, const engine::ScriptTable& table) {
  if (key.empty()) return;
  // A null table is logged but still stored, and replaces what the key held.
  if (!table) engine::Log::Warning("try to set a null record \"{0}\"", key);
  records[key] = table;
}
engine::ScriptTable Get(const Records& records, const std::string& key) {
  const auto found = records.find(key);
  return found == records.end() ? engine::ScriptTable() : found->second;
}

}  // namespace

void GuideBoardDataManager::Init(const engine::ScriptTable& lt) {
  textMap.Fill(lt);
}
std::string GuideBoardDataManager::GetGuideBoardText(const std::string& id) {
  const GuideBoardText* const found = textMap.Find(id);
  return found ? found->text : std::string();
}

void UIDataManager::GetNPCText(const std::string& textID, const TextCallback& callback) {
  if (getNPCText) {
    getNPCText(textID, callback);
  } else {
    // Answers with an empty text, so that the caller isn't left waiting.
    OnNPCTextCallback(callback, {});
  }
}
void UIDataManager::OnNPCTextCallback(const TextCallback& callback, const std::string& text) {
  if (callback) callback(text);
}

void DataManager::SetRecord(const std::string& key, const engine::ScriptTable& obj) {
  Set(database, key, obj);
}
engine::ScriptTable DataManager::GetRecord(const std::string& key) {
  return Get(database, key);
}
void DataManager::SetRecordArray(const std::string& key, const engine::ScriptTable& array) {
  Set(databaseArray, key, array);
}
engine::ScriptTable DataManager::GetRecordArray(const std::string& key) {
  return Get(databaseArray, key);
}
void DataManager::RemoveRecord(const std::string& key) {
  database.erase(key);
  databaseArray.erase(key);
}
void DataManager::ClearAll() {
  database.clear();
  databaseArray.clear();
}

}  // namespace battle
