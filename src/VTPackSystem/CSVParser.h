// Converts a CSV configuration file into script tables or JSON rows. The first line contains the column
// names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Script.h"
#include "engine/base/Json.h"

namespace VTPackSystem {

class CSVParser {
 public:
  // Returns a table that contains a table for each row, indexed from 1. The header cell
  // "__types:name-int;name-str" sets the types of columns; throws if it is malformed. In other columns the
  // type of each cell is guessed.
  static engine::ScriptTable ParseInLua(std::string_view text);
  // Returns an array that contains an object for each row. The type of each cell is guessed.
  static engine::Json ParseInJson(std::string_view text);
  // Checks a file for the authors of tables. Throws like ParseInLua, and also for a file that can't be meant
  // as this kind of table. Returns a warning for each row whose number of cells differs from that of the
  // header.
  static std::vector<std::string> Check(std::string_view text);
  // Line numbers of the rows that ParseInLua returns.
  static std::vector<size_t> FindRows(std::string_view text);
};

}  // namespace VTPackSystem
