/*
 * Turns the values of a script table's row into typed fields. The reading methods for single
 * values and arrays look a value up with Find, which also shows it to TableWatch, and then convert
 * it inside Guard, so that a failed conversion becomes a log entry instead of an exception. Lists
 * stored as text take one more step: Pieces reads the column as a text and splits it, and each
 * piece is converted under a Guard of its own. Nested rows carry the table name and number of the
 * row they came from, so log messages still lead to the outer row.
 */
#include "battle/data/TableRow.h"

#include <cmath>

#include "battle/data/TableWatch.h"
#include "core/UtilExTools.h"
#include "engine/base/Split.h"

namespace battle {
namespace {

using engine::Value;

// A missing value and an empty text count as the same; a 0 or a false is not blank.
bool IsBlank(const Value& value) {
  const auto* text = value.Find<std::string>();
  return value.IsNone() || (text && text->empty());
}

// Throws for a fraction while content is checked. In a game fractions are dropped, since scripts may have
// calculated the value.
const Value& Whole(const Value& value) {
  // Without a watcher the number is taken as 0, which passes the next test, so the value goes back
  // unchanged. With a watcher, 0.5 throws, and the message names 5000 as the number that stands
  // for it.
  const double number = TableWatch::onRead ? value.To<double>() : 0;
  if (number == std::floor(number)) return value;
  throw engine::ConversionError(
      engine::Format("{0} is no whole number. Where the second row says \"x 10000\", {1} stands for it",
                     engine::ToText(value.To<float>()), std::llround(number * 10000)));
}

// A text of digits is judged as a number, so "0" is false and "2" is true. Other texts and values
// go through ToBool.
bool ToFlag(const Value& value) {
  const auto* text = value.Find<std::string>();
  return text && text->find_first_not_of("0123456789") == text->npos ? value.ToInt32() != 0 : value.ToBool();
}

template <class T, class Convert>
void ReadValue(const TableRow& row, std::string_view key, const Value& found, T& value, Convert convert) {
  if (IsBlank(found)) {
    // A blank column also overwrites a default that the record had set; only a failed conversion
    // keeps it, because `convert` throws before the assignment.
    value = T();
  } else {
    row.Guard(key, [&] { value = convert(found); });
  }
}

// The outer Guard catches a value that is no table, which leaves the list empty. The inner one
// catches a single bad element, so that the elements after it are still read. Script arrays count
// from 1, and missing elements are passed over without a log entry.
template <class T, class Convert>
void ReadElements(const TableRow& row, std::string_view key, const Value& found, std::vector<T>& list,
                  Convert convert) {
  list.clear();
  if (IsBlank(found)) return;
  row.Guard(key, [&] {
    const auto array = found.As<engine::ScriptTable>();
    for (int64_t i = 1, length = array->Length(); i <= length; ++i) {
      const Value element = array->Get(i);
      if (!element.IsNone()) row.Guard(key, [&] { list.push_back(convert(element)); });
    }
  });
}

// With Keep, "3;;5" becomes 3, 0, 5; with Skip it becomes 3, 5. An empty piece is never converted
// and so isn't logged. A piece that can't be converted is logged in both modes, but takes up a
// place, as 0, only with Keep.
template <class T, class Convert>
void ReadPieces(const TableRow& row, std::string_view key, std::vector<T>& list, TableRow::Empty empty,
                Convert convert) {
  list.clear();
  for (const std::string& piece : row.Pieces(key, empty)) {
    T value{};
    const bool readable = piece.empty() || row.Guard(key, [&] { value = convert(piece); });
    if (readable || empty == TableRow::Empty::Keep) list.push_back(value);
  }
}

}  // namespace

void TableRow::Read(std::string_view key, int32_t& value) const {
  ReadValue(*this, key, Find(key), value, [](const Value& v) { return Whole(v).ToInt32(); });
}
void TableRow::Read(std::string_view key, float& value) const {
  ReadValue(*this, key, Find(key), value, [](const Value& v) { return v.To<float>(); });
}
void TableRow::Read(std::string_view key, bool& value) const {
  ReadValue(*this, key, Find(key), value, ToFlag);
}
void TableRow::Read(std::string_view key, std::string& value) const {
  ReadValue(*this, key, Find(key), value, [](const Value& v) { return v.ToText(); });
}
void TableRow::Read(std::string_view key, LFloat& value) const {
  ReadValue(*this, key, Find(key), value, [](const Value& v) { return LFloat::FromRaw(Whole(v).ToInt64()); });
}
void TableRow::Read(std::string_view key, EncryptedInt& value) const {
  // Starts from the current value, so that an unreadable column writes the same number back.
  int32_t plain = value;
  Read(key, plain);
  value = plain;
}
void TableRow::Read(std::string_view key, EncryptedFloat& value) const {
  float plain = value;
  Read(key, plain);
  value = plain;
}
void TableRow::ReadName(std::string_view key, const engine::Type& type, int64_t& number) const {
  // Stays empty both for a blank column and for one that can't be read, so `number` is left alone
  // in either case.
  std::string name;
  Read(key, name);
  if (!name.empty() && !type.EnumFromName(name, number))
    LogUnreadable(key, engine::Format("\"{0}\" is no {1}", name, type.GetName()));
}

void TableRow::ReadVector(std::string_view key, engine::Vector3& value) const {
  std::string text;
  Read(key, text);
  if (!text.empty()) Guard(key, [&] { value = UtilEx::ParseVector3(text, ';'); });
}

void TableRow::ReadArray(std::string_view key, std::vector<int32_t>& list) const {
  ReadElements(*this, key, Find(key), list, [](const Value& v) { return Whole(v).ToInt32(); });
}
void TableRow::ReadArray(std::string_view key, std::vector<std::string>& list) const {
  ReadElements(*this, key, Find(key), list, [](const Value& v) { return v.ToText(); });
}
void TableRow::ReadArray(std::string_view key, std::vector<LFloat>& list) const {
  ReadElements(*this, key, Find(key), list,
               [](const Value& v) { return LFloat::FromRaw(Whole(v).ToInt64()); });
}
// Collects the tables first and calls `read` afterwards, outside the Guard of ReadElements. What
// `read` throws therefore reaches the caller, and isn't logged as a fault of this column.
void TableRow::ForEachTable(std::string_view key, const std::function<void(const TableRow&)>& read) const {
  std::vector<engine::ScriptTable> tables;
  ReadElements(*this, key, Find(key), tables, [](const Value& v) { return v.As<engine::ScriptTable>(); });
  for (const engine::ScriptTable& table : tables) read({table, tableName_, number_});
}

std::vector<std::string> TableRow::Pieces(std::string_view key, Empty empty) const {
  std::string text;
  Read(key, text);
  const std::string nothing;
  std::vector<std::string> pieces;
  UtilEx::GetList(text, pieces, UtilEx::ToStr, empty == Empty::Keep ? &nothing : nullptr);
  return pieces;
}
void TableRow::ReadList(std::string_view key, std::vector<int32_t>& list, Empty empty) const {
  ReadPieces(*this, key, list, empty, engine::ParseInt32);
}
void TableRow::ReadList(std::string_view key, std::vector<EncryptedInt>& list, Empty empty) const {
  ReadPieces(*this, key, list, empty, engine::ParseInt32);
}
void TableRow::ReadList(std::string_view key, std::vector<EncryptedFloat>& list, Empty empty) const {
  ReadPieces(*this, key, list, empty, engine::ParseFloat);
}

// An empty text counts as present here, although the reading methods treat it as blank.
bool TableRow::Has(std::string_view key) const {
  return !Find(key).IsNone();
}
// Reads from the empty row find nothing, so they give blank values and log no error.
TableRow TableRow::Sub(std::string_view key) const {
  const Value found = Find(key);
  const auto* table = found.Find<engine::ScriptTable>();
  return {table ? *table : engine::ScriptTable(), tableName_, number_};
}
Value TableRow::Find(std::string_view key) const {
  Value found = table_ ? table_->Get(key) : Value();
  // The watcher sees the value before any conversion, and is also told of columns that hold
  // nothing.
  if (TableWatch::onRead) TableWatch::onRead(tableName_, number_, key, found);
  return found;
}

// Raises the count once for each failure: an exception caught by an inner Guard doesn't reach the
// outer one.
void TableRow::LogUnreadable(std::string_view key, std::string_view why) const {
  ++TableWatch::unreadable;
  engine::Log::Error("{0}[{1}]: \"{2}\" is not readable: {3}", tableName_.empty() ? "record" : tableName_,
                     number_, key, why);
}

std::vector<std::string> SplitParts(std::string_view text) {
  return engine::Split(text, '~');
}

}  // namespace battle
