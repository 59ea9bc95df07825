// Runs the game's scripts that pass tables to the program, and records what the program reads.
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
    std::vector<std::string> values;  // several if the cell contains a list
  };
  struct Table {
    std::string path;  // path of the file, for messages
    std::map<std::string, std::vector<Cell>> columns;
  };

  explicit TableReader(packer::Content& content);
  ~TableReader();

  // Reports unreadable values, and files and columns that nothing reads. Returns false if the tables can't be
  // checked. Otherwise the program's own look-ups find their rows while this object exists.
  bool Read();
  // Finds a table by the name that the program uses for it in the log, such as "skill basic". Null if the
  // game has no such table.
  const Table* Find(const std::string& name) const;

 private:
  using File = packer::Content::File;
  void HandOver(const File& file, const engine::ScriptFunction& take);
  void OnRead(std::string_view table, int64_t row, std::string_view key, const engine::Value& found);
  void TellLog();
  void CheckColumns(const File& file, const engine::ScriptTable& rows);
  void CheckFiles(const std::vector<std::string>& wanted);
  // Whether any script contains the name.
  bool IsInScripts(std::string_view name) const;

  packer::Content& content_;
  const std::vector<File> files_;
  const std::vector<File> scripts_;
  std::map<std::string, Table> tables_;
  // The members below are used only while a table is read.
  const File* file_ = nullptr;
  std::vector<size_t> lines_;    // line numbers of the table's rows
  size_t line_ = 0;              // line number of the current row
  std::set<std::string> known_;  // columns that the program reads
  std::optional<engine::LogCapture> log_;
  size_t told_ = 0;
};

}  // namespace authoring
