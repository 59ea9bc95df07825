// A table of the configuration. Its rows can be found by key or read in the table's order. Pointers to rows
// stay valid when rows are added.
#pragma once

#include <deque>
#include <unordered_map>

#include "battle/data/TableRow.h"
#include "battle/data/TableWatch.h"
#include "engine/base/Log.h"

namespace battle {

// Keys are numbers, texts, or a pair of them. Text keys are views into the row.
struct DataKeyHash {
  size_t operator()(int32_t key) const { return static_cast<uint32_t>(key); }
  size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
  template <class A, class B>
  size_t operator()(const std::pair<A, B>& key) const {
    return (*this)(key.first) * 0x9E3779B97F4A7C15u + (*this)(key.second);
  }
};

template <class Key, class Row>
class DataTable {
 public:
  using KeyOf = Key (*)(const Row&);
  // `duplicate` is the log text for a row whose key the table already contains; the first row with the key
  // stays.
  DataTable(const char* name, KeyOf keyOf, const char* duplicate)
      : name_(name), keyOf_(keyOf), duplicate_(duplicate) {}

  // Adds the rows of a script table. `complete` may change each row before it is added.
  void Fill(const engine::ScriptTable& lt, void (*complete)(Row& row) = nullptr) {
    index_.reserve(rows_.size() + static_cast<size_t>(lt->Length()));
    int64_t number = 0;
    const Row none;
    for (const engine::ScriptTable& table : CommonExtern::GetArrayEnumerator(lt)) {
      if (!table) throw engine::ConversionError(engine::Format("{0}[{1}] is no table", name_, number + 1));
      const int64_t unreadable = TableWatch::unreadable;
      Row& row = rows_.emplace_back();
      row.From(TableRow(table, name_, ++number));
      // Drop a row whose key can't be read, as nothing could find it. The error is logged already.
      if (TableWatch::unreadable > unreadable && keyOf_(row) == keyOf_(none)) {
        rows_.pop_back();
        continue;
      }
      if (complete) complete(row);
      if (index_.try_emplace(keyOf_(row), &row).second) continue;
      LogDuplicate(keyOf_(row));
      rows_.pop_back();
    }
  }

  Row* Find(const Key& key) const {
    const auto found = index_.find(key);
    return found == index_.end() ? nullptr : found->second;
  }
  const std::deque<Row>& Rows() const { return rows_; }
  void Clear() {
    index_.clear();
    rows_.clear();
  }

 private:
  template <class A, class B>
  void LogDuplicate(const std::pair<A, B>& key) const {
    engine::Log::Error(duplicate_, key.first, key.second);
  }
  template <class K>
  void LogDuplicate(const K& key) const {
    engine::Log::Error(duplicate_, key);
  }

  const char* name_;
  KeyOf keyOf_;
  const char* duplicate_;
  std::deque<Row> rows_;
  std::unordered_map<Key, Row*, DataKeyHash> index_;
};

}  // namespace battle
