#include "VTPackSystem/CSVParser.h"

#include <utf8.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <optional>

#include "core/UtilExTools.h"
#include "engine/Value.h"
#include "engine/base/Convert.h"
#include "engine/base/Format.h"

namespace VTPackSystem {
namespace {

using Cells = std::vector<std::string_view>;

// Removes the first line from `text` and returns it. CR LF, LF CR, LF and CR each end a line.
std::string_view TakeLine(std::string_view& text) {
  const size_t end = text.find_first_of("\r\n");
  if (end == text.npos) return std::exchange(text, {});
  const std::string_view line = text.substr(0, end);
  const bool pair =
      end + 1 < text.size() && text[end + 1] != text[end] && (text[end + 1] == '\r' || text[end + 1] == '\n');
  text.remove_prefix(end + (pair ? 2 : 1));
  return line;
}

// A comma separates cells when an even number of quotes follows it in the line.
void Split(std::string_view line, Cells& cells) {
  cells.clear();
  auto quotes = std::count(line.begin(), line.end(), '"');
  size_t start = 0;
  for (size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '"') --quotes;
    if (line[i] != ',' || quotes % 2 != 0) continue;
    cells.push_back(line.substr(start, i - start));
    start = i + 1;
  }
  cells.push_back(line.substr(start));
}

std::optional<int32_t> ToInteger(std::string_view cell) {
  const std::string_view digits = engine::TrimNumber(cell);
  int32_t value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
  if (error != std::errc{} || end != digits.data() + digits.size()) return {};
  return value;
}

std::optional<float> ToFloat(std::string_view cell) {
  std::string digits(engine::TrimNumber(cell));
  // Numbers consist only of the characters below. Words like "inf" are texts, though from_chars reads them as
  // numbers.
  if (digits.find_first_of("0123456789") == digits.npos ||
      digits.find_first_not_of("0123456789.,+-eE") != digits.npos)
    return {};
  // Commas may separate thousands, but only before the decimal point.
  const size_t fraction = std::min(digits.find_first_of(".eE"), digits.size());
  if (digits.find(',') == 0 || digits.find(',', fraction) != digits.npos) return {};
  std::erase(digits, ',');
  float value = 0;
  const char* const last = digits.data() + digits.size();
  const auto [end, error] = engine::FromChars(digits.data(), last, value);
  if (end != last) return {};
  if (error == std::errc{}) return value;
  // The number is out of range for a float. Read it as a double: a tiny number becomes 0, a huge one counts
  // as text. If it is out of range for a double too, `wide` keeps its start value, which tells tiny from huge
  // by the sign of the exponent.
  double wide = digits.find('-', 1) == digits.npos ? 1 : 0;
  engine::FromChars(digits.data(), last, wide);
  return std::abs(wide) < 1 ? std::optional(0.0f) : std::nullopt;
}

enum class Kind { Guess, Int, Float, Str, Unknown };
using Kinds = std::map<std::string_view, Kind>;

Kind ToKind(std::string_view word) {
  return word == "int"     ? Kind::Int
         : word == "float" ? Kind::Float
         : word == "str"   ? Kind::Str
                           : Kind::Unknown;
}

constexpr std::string_view kTypes = "__types:";

// Parses "__types:id-int;name-str"; ignores everything after a second colon.
void ReadKinds(std::string_view header, Kinds& kinds) {
  if (!header.starts_with(kTypes)) return;
  std::string_view rest = header.substr(kTypes.size());
  rest = rest.substr(0, rest.find(':'));
  for (size_t start = 0; start <= rest.size();) {
    const size_t end = std::min(rest.find(';', start), rest.size());
    const std::string_view entry = rest.substr(start, end - start);
    const size_t dash = entry.find('-');
    if (dash == entry.npos)
      throw engine::ConversionError(
          engine::Format("line 1, \"{0}\": the entry \"{1}\" has no type", header, entry));
    const std::string_view word = entry.substr(dash + 1);
    kinds[entry.substr(0, dash)] = ToKind(word.substr(0, word.find('-')));
    start = end + 1;
  }
}

Kinds ReadKinds(const Cells& header) {
  Kinds kinds;
  for (const std::string_view name : header) ReadKinds(name, kinds);
  return kinds;
}

// Passes the cell to `take` as integer, float or text. Doesn't call `take` when the cell doesn't match
// `kind`.
template <class Take>
void Convert(std::string_view cell, Kind kind, Take&& take) {
  if (kind == Kind::Guess || kind == Kind::Int) {
    if (const auto integer = ToInteger(cell)) return take(*integer);
  }
  if (kind == Kind::Guess || kind == Kind::Float) {
    if (const auto real = ToFloat(cell)) return take(*real);
  }
  if (kind == Kind::Guess || kind == Kind::Str) take(cell);
}

// Calls `takeRow(line number, cells)` for each row whose first cell isn't empty. `text` starts after the
// header.
template <class TakeRow>
void WalkRows(std::string_view text, TakeRow&& takeRow) {
  Cells cells;
  for (size_t line = 2; !text.empty(); ++line) {
    Split(TakeLine(text), cells);
    if (!cells[0].empty()) takeRow(line, cells);
  }
}

// Calls `beginRow()` for each row, then `takeCell(column, cell)` for its cells.
template <class BeginRow, class TakeCell>
void Walk(std::string_view text, const Cells& header, BeginRow&& beginRow, TakeCell&& takeCell) {
  WalkRows(text, [&](size_t, const Cells& cells) {
    beginRow();
    for (size_t i = 0; i < std::min(header.size(), cells.size()); ++i)
      takeCell(i, engine::Trim(cells[i], "\""));
  });
}

}  // namespace

std::vector<std::string> CSVParser::Check(std::string_view text) {
  if (const auto wrong = utf8::find_invalid(text.begin(), text.end()); wrong != text.end())
    throw engine::ConversionError(
        engine::Format("line {0}: a letter is not in UTF-8. Save the table with that encoding",
                       std::count(text.begin(), wrong, '\n') + 1));
  Cells header;
  Split(TakeLine(text), header);
  ReadKinds(header);
  for (const std::string_view separator : {";", "\t"}) {
    if (header.size() == 1 && !header[0].starts_with(kTypes) && header[0].find(separator) != header[0].npos)
      throw engine::ConversionError(
          engine::Format("line 1: the columns stand between {0}, a table has commas there",
                         separator == ";" ? "semicolons" : "tabs"));
  }
  std::vector<std::string> warnings;
  WalkRows(text, [&](size_t line, const Cells& cells) {
    const bool isShort = cells.size() < header.size();
    const auto isEmpty = [](std::string_view cell) { return cell.empty(); };
    if (!isShort &&
        std::all_of(cells.begin() + static_cast<std::ptrdiff_t>(header.size()), cells.end(), isEmpty))
      return;
    warnings.push_back(engine::Format(
        "line {0}: it has {1} cells, but line 1 names {2} columns. {3}", line, cells.size(), header.size(),
        isShort ? "The last ones have no value, which scripts read as nil"
                : "The last cells are ignored; a text with commas stands in quotes"));
  });
  return warnings;
}

std::vector<size_t> CSVParser::FindRows(std::string_view text) {
  std::vector<size_t> lines;
  TakeLine(text);
  WalkRows(text, [&](size_t line, const Cells&) { lines.push_back(line); });
  return lines;
}

engine::ScriptTable CSVParser::ParseInLua(std::string_view text) {
  Cells header;
  Split(TakeLine(text), header);
  const Kinds byName = ReadKinds(header);
  std::vector<Kind> kinds;
  for (const std::string_view name : header) {
    const auto found = byName.find(name);
    kinds.push_back(found == byName.end() ? Kind::Guess : found->second);
  }

  const auto lines = static_cast<int32_t>(std::count(text.begin(), text.end(), '\n'));
  const engine::ScriptTable result = UtilEx::NewLuaTable(lines, 0);
  engine::ScriptTable row;
  int64_t count = 0;
  const auto beginRow = [&] {
    row = UtilEx::NewLuaTable(static_cast<int32_t>(header.size()), 0);
    result->Set(++count, engine::Value::Of(row));
  };
  Walk(text, header, beginRow, [&](size_t column, std::string_view cell) {
    Convert(cell, kinds[column], [&](auto value) { row->Set(header[column], engine::Value::Of(value)); });
  });
  return result;
}

engine::Json CSVParser::ParseInJson(std::string_view text) {
  Cells header;
  Split(TakeLine(text), header);
  engine::Json result = engine::Json::Array();
  engine::Json row;
  const auto beginRow = [&] {
    row = engine::Json::Object();
    result.Elements().Add(row);
  };
  Walk(text, header, beginRow, [&](size_t column, std::string_view cell) {
    Convert(cell, Kind::Guess, [&](auto value) { row.Members().Set(header[column], engine::Json(value)); });
  });
  return result;
}

}  // namespace VTPackSystem
