/*
 * Calls the Load function of the script BattleTables with a callback in place of the game's own
 * table loading. For each table that the script asks for, the callback parses the file and passes
 * the rows to the function that the script supplied. Meanwhile TableWatch reports the values being
 * read, and OnRead stores them with their line numbers and notes the column names. Once a table is
 * done, its columns are compared with those names, and once the script has finished, the files are
 * compared with the tables it asked for.
 */
#include "authoring/TableReader.h"

#include <algorithm>
#include <cctype>

#include "VTPackSystem/CSVParser.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/data/TableWatch.h"
#include "core/ScriptHost.h"
#include "engine/base/Names.h"
#include "engine/base/Split.h"
#include "engine/lua/ScriptLoader.h"

namespace authoring {
namespace {

using battle::TableWatch;
using engine::Format;
using engine::ScriptTable;
using engine::Value;
using File = packer::Content::File;

constexpr std::string_view kScript = "BattleTables";

// Provides tables and modules to the game's scripts.
class Host final : public core::ScriptHost, public engine::ScriptLoader {
 public:
  Host(engine::LuaState& lua, const std::vector<File>& scripts) : lua_(lua), scripts_(scripts) {
    core::ScriptHost::current = this;
  }
  ~Host() override { core::ScriptHost::current = nullptr; }

  // Scripts that call functions or run text through this host get empty results; only new tables
  // and modules are really provided.
  std::vector<Value> CallFunction(std::string_view, std::span<const Value>) override { return {}; }
  Value DoString(std::string_view, std::string_view) override { return {}; }
  ScriptTable NewTable(int32_t, int32_t) override { return lua_.NewTable(); }

  // Turns a path into a module name: "battle/Tables.lua" loses its ending and becomes
  // "battle.Tables", which is compared with the names of the scripts.
  std::optional<std::string> ReadFile(std::string_view name) override {
    std::string module(name.substr(0, name.rfind('.')));
    std::ranges::replace(module, '/', '.');
    const auto file = std::ranges::find(scripts_, module, &File::name);
    return file == scripts_.end() ? std::nullopt : std::optional(file->text);
  }

 private:
  engine::LuaState& lua_;
  const std::vector<File>& scripts_;
};

// A list gives one text per item, counted from 1 as in Lua. Other values are split at semicolons,
// so "3;5" gives "3" and "5". A missing value gives no texts at all.
std::vector<std::string> SplitCell(const Value& found) {
  if (const auto* const list = found.Find<ScriptTable>()) {
    std::vector<std::string> values;
    for (int64_t i = 1; i <= (*list)->Length(); ++i) values.push_back((*list)->Get(i).ToText());
    return values;
  }
  return found.IsNone() ? std::vector<std::string>() : engine::Split(found.ToText(), ';');
}

}  // namespace

TableReader::TableReader(packer::Content& content)
    : content_(content), files_(content.GetTables()), scripts_(content.GetScripts()) {}

// The managers are shared by the whole program, so destroying one reader also removes the rows
// that another has loaded.
TableReader::~TableReader() {
  battle::SkillDataManager::Clear();
  battle::MonsterDataManager::Clear();
  battle::StatusEffectDataManager::Clear();
  battle::ClearItemTables();
}

// Entries are made only when a value is read, so a table whose reader looked at nothing isn't
// found either.
const TableReader::Table* TableReader::Find(const std::string& name) const {
  const auto found = tables_.find(name);
  return found == tables_.end() ? nullptr : &found->second;
}

bool TableReader::Read() {
  const auto script = std::ranges::find(scripts_, kScript, &File::name);
  if (script == scripts_.end()) return false;
  const Host host(content_.GetLua(), scripts_);
  std::vector<std::string> wanted;
  // The name is kept even if no file has it, as CheckFiles suggests such names for files that
  // nothing asks for.
  const auto load = [&](std::string name, engine::ScriptFunction take) {
    wanted.push_back(name);
    const auto file = std::ranges::find(files_, name, &File::name);
    if (file != files_.end()) HandOver(*file, take);
  };
  // The delegate refers to local variables of this method, so scripts must not keep it for later
  // calls.
  const Value argument = Value::Of(engine::Delegate<void(std::string, engine::ScriptFunction)>(load));
  try {
    content_.GetLua()
        .DoString(Format("return require('{0}').Load", kScript), "pack")
        .at(0)
        .As<engine::ScriptFunction>()({&argument, 1});
  } catch (const std::exception& error) {
    content_.Warn(
        script->path, 0,
        Format("the tables of the battle are not checked, as it doesn't run by itself: {0}", error.what()));
    return false;
  }
  CheckFiles(wanted);
  return true;
}

void TableReader::HandOver(const File& file, const engine::ScriptFunction& take) {
  // `file_` points into `files_`, which is constant and so never moves its elements.
  file_ = &file;
  lines_ = VTPackSystem::CSVParser::FindRows(file.text);
  line_ = told_ = 0;
  known_.clear();
  log_.emplace();
  // The hook is global and uses the members set above, so it is set after them and removed before
  // the log is closed.
  TableWatch::onRead = [this](std::string_view table, int64_t row, std::string_view key, const Value& found) {
    OnRead(table, row, key, found);
  };
  const ScriptTable rows = VTPackSystem::CSVParser::ParseInLua(file.text);
  try {
    const Value arguments[] = {Value::Of(rows)};
    take(arguments);
  } catch (const std::exception& error) {
    // Caught here rather than in Read, so that one table that fails doesn't keep the others from
    // being read.
    content_.Complain(file.path, line_, error.what());
  }
  TableWatch::onRead = nullptr;
  // Entries about the last row are still waiting, as no further read reports them. This must
  // happen before the log is reset.
  TellLog();
  log_.reset();
  CheckColumns(file, rows);
}

void TableReader::OnRead(std::string_view name, int64_t row, std::string_view key, const Value& found) {
  const size_t line =
      row >= 1 && row <= static_cast<int64_t>(lines_.size()) ? lines_[static_cast<size_t>(row - 1)] : 0;
  // Entries logged up to now belong to the previous row. They must be reported before `line_`
  // changes, or they would get the line of the new row.
  if (line != line_) TellLog();
  line_ = line;
  known_.emplace(key);
  Table& table = tables_[std::string(name)];
  table.path = file_->path;
  table.columns[std::string(key)].push_back({line, SplitCell(found)});
}

// Reports the program's new log entries, with the line of the row that was being read.
void TableReader::TellLog() {
  // The capture returns its entries from the beginning each time, so `told_` skips those already
  // handled.
  const std::vector<engine::LogCapture::Line> lines = log_->Lines();
  for (; told_ < lines.size(); ++told_) {
    // The prefix is cut only if it ends before the first quotation mark, so that a quoted value
    // containing the same characters stays whole.
    std::string_view text = lines[told_].text;
    // Remove a prefix like "monster[3]: ", as the line is reported instead.
    if (const size_t end = text.find("]: "); end != text.npos && end < text.find('"'))
      text.remove_prefix(end + 3);
    if (lines[told_].level != engine::LogLevel::Info) content_.Complain(file_->path, line_, text);
  }
}

void TableReader::CheckColumns(const File& file, const ScriptTable& rows) {
  // If nothing was read, for example because the reader failed at once, each column would look
  // unused.
  if (rows->Length() == 0 || known_.empty()) return;
  std::set<std::string> missing = known_;
  std::vector<std::string> unknown;
  rows->Get(1).As<ScriptTable>()->ForEach([&](const Value& key, const Value&) {
    const std::string name = key.ToText();
    // Erasing also leaves in `missing` just the names that were read but aren't columns. If "hp"
    // was read and the file has "hpp", "hpp" is unknown and "hp" remains as a suggestion.
    if (missing.erase(name) == 0 && !name.empty() && !name.starts_with("__types:") && !IsInScripts(name))
      unknown.push_back(name);
    return true;
  });
  for (const std::string& name : unknown) {
    // Only a warning: scripts may build the column's name from parts.
    content_.Warn(file.path, 1,
                  Format("nothing reads the column \"{0}\"{1}", name,
                         engine::SuggestNames(name, std::vector(missing.begin(), missing.end()))));
  }
}

// Warns of unread tables in the folders of those that are read.
void TableReader::CheckFiles(const std::vector<std::string>& wanted) {
  // The folder of "battle.skill.basic" is "battle.skill.". A name without a dot has an empty
  // folder, so such tables count as siblings of each other.
  const auto folderOf = [](const std::string& name) { return name.substr(0, name.rfind('.') + 1); };
  std::vector<std::string> missing;
  for (const std::string& name : wanted) {
    if (std::ranges::find(files_, name, &File::name) == files_.end()) missing.push_back(name);
  }
  for (const File& file : files_) {
    const bool hasSiblings = std::ranges::any_of(
        wanted, [&](const std::string& name) { return folderOf(name) == folderOf(file.name); });
    if (!hasSiblings || std::ranges::count(wanted, file.name) > 0) continue;
    // Only the last part, such as "basic", is searched for, as a script may add the folder
    // separately.
    if (IsInScripts(file.name.substr(folderOf(file.name).size()))) continue;
    content_.Warn(file.path, 0,
                  Format("no script asks for the table \"{0}\"{1}", file.name,
                         engine::SuggestNames(file.name, missing)));
  }
}

// Finds whole words only: "hp" is found in "row.hp" but not in "hpMax" or "max_hp". The name must
// not be empty, as the search would not advance.
bool TableReader::IsInScripts(std::string_view name) const {
  const auto isLetter = [](char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
  };
  return std::ranges::any_of(scripts_, [&](const File& script) {
    const std::string& text = script.text;
    for (size_t at = 0; (at = text.find(name, at)) != text.npos; at += name.size()) {
      const size_t end = at + name.size();
      if ((at == 0 || !isLetter(text[at - 1])) && (end == text.size() || !isLetter(text[end]))) return true;
    }
    return false;
  });
}

}  // namespace authoring
