// Converts a CSV configuration file into script tables or JSON rows. The first line contains the column
// names.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Script.h"
#include "engine/base/Json.h"

namespace VTPackSystem {

class CSVParser {
 public:
  // Returns a table of row tables, indexed from 1. A header cell "__types:name-int;name-str" sets the types
  // of columns; a malformed one throws. In columns without a type each cell's type is guessed.
  static engine::ScriptTable ParseInLua(std::string_view text);
  // Returns an array of row objects; the type of every cell is guessed.
  static engine::Json ParseInJson(std::string_view text);
  // For authors of tables: throws like ParseInLua, and also when a row lacks cells.
  static void Check(std::string_view text);
  // Line numbers of the rows that ParseInLua returns.
  static std::vector<size_t> FindRows(std::string_view text);
};

}  // namespace VTPackSystem
