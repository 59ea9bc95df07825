// Lets the scripts of a game hand its tables to the program, and keeps what the program read in them.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Log.h"
#include "packer/check/Content.h"

namespace authoring {

class TableReader {
 public:
  struct Cell {
    size_t line = 0;
    std::vector<std::string> values;  // a cell may hold a list
  };
  struct Table {
    std::string path;  // of its file, for people
    std::map<std::string, std::vector<Cell>> columns;
  };

  explicit TableReader(packer::Content& content);
  ~TableReader();

  // Tells of what can't be read and of what nothing reads.
  void Read();
  // By the name that the program's log has for it; null when the game has none.
  const Table* Find(const std::string& name) const;

 private:
  using File = packer::Content::File;
  void HandOver(const File& file, const engine::ScriptFunction& take);
  void OnRead(std::string_view table, int64_t row, std::string_view key, const engine::Value& found);
  void TellLog();
  void CheckColumns(const File& file, const engine::ScriptTable& rows);
  void CheckFiles(const std::vector<std::string>& wanted);
  // Whether a script may read something of that name.
  bool IsInScripts(std::string_view name) const;

  packer::Content& content_;
  const std::vector<File> files_;
  const std::vector<File> scripts_;
  std::map<std::string, Table> tables_;
  // While a table is handed over:
  const File* file_ = nullptr;
  std::vector<size_t> lines_;    // of its rows
  size_t line_ = 0;              // of the row that is being read
  std::set<std::string> known_;  // its columns
  std::optional<engine::LogCapture> log_;
  size_t told_ = 0;
};

}  // namespace authoring
