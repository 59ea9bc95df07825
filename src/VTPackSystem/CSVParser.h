// Turns the text of a CSV configuration file into script tables or JSON rows. The first line names the
// columns.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Script.h"
#include "engine/base/Json.h"

namespace VTPackSystem {

class CSVParser {
 public:
  // One table of row tables, 1 to n. A header cell "__types:name-int;name-str" fixes the kinds of columns; a
  // malformed one throws with its column. Columns without a kind hold integers, floats or texts by their
  // look.
  static engine::ScriptTable ParseInLua(std::string_view text);
  // One array of row objects; every column by its look.
  static engine::Json ParseInJson(std::string_view text);
  // For people who write tables: throws where ParseInLua would, and where cells miss their columns.
  static void Check(std::string_view text);
  // The lines of the rows that ParseInLua gives.
  static std::vector<size_t> FindRows(std::string_view text);
};

}  // namespace VTPackSystem
