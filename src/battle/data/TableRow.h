// Reads one row of a script table into a record. A missing or empty value reads as 0, false or an empty text.
// One that can't be read is logged with its table, row and key, and the field keeps what it had.
#pragma once

#include <functional>

#include "core/ScriptTableAccess.h"

namespace battle {

using core::EncryptedFloat;
using core::EncryptedInt;
using Lockstep::Math::LFloat;

class TableRow {
 public:
  // Log messages name the row by `tableName` and by `number`, its position counted from 1.
  TableRow(engine::ScriptTable table, std::string_view tableName = {}, int64_t number = 0)
      : table_(std::move(table)), tableName_(tableName), number_(number) {}

  // Reads each member from the column of the member's name.
  template <auto... kMembers, class R>
  void Read(R& record) const {
    (Read(engine::detail::MemberName<kMembers>(), record.*kMembers), ...);
  }
  void Read(std::string_view key, int32_t& value) const;
  void Read(std::string_view key, float& value) const;
  void Read(std::string_view key, bool& value) const;  // a number other than 0 is true
  void Read(std::string_view key, std::string& value) const;
  void Read(std::string_view key, LFloat& value) const;  // reads a raw fixed-point number
  void Read(std::string_view key, EncryptedInt& value) const;
  void Read(std::string_view key, EncryptedFloat& value) const;
  // Reads an enum by its number.
  template <class E>
  requires std::is_enum_v<E>
  void Read(std::string_view key, E& value) const {
    int32_t number = static_cast<int32_t>(value);
    Read(key, number);
    value = static_cast<E>(number);
  }
  // Reads an enum by its name; an empty text keeps what the field had.
  template <class E>
  requires std::is_enum_v<E>
  void ReadName(std::string_view key, E& value) const {
    engine::Registry::Add<E>();
    int64_t number = static_cast<int64_t>(value);
    ReadName(key, engine::TypeOf<E>(), number);
    value = static_cast<E>(number);
  }

  // Reads one, two or three numbers with ';' between them; an empty text keeps what the field had.
  void ReadVector(std::string_view key, engine::Vector3& value) const;

  // Reads an array of the script in order, without elements that can't be read.
  void ReadArray(std::string_view key, std::vector<int32_t>& list) const;
  void ReadArray(std::string_view key, std::vector<std::string>& list) const;
  void ReadArray(std::string_view key, std::vector<LFloat>& list) const;
  // Reads an array of tables, each of which fills a record of its own.
  template <class T>
  requires requires(T record, const TableRow& row) { record.From(row); }
  void ReadArray(std::string_view key, std::vector<T>& list) const {
    list.clear();
    ForEachTable(key, [&](const TableRow& row) { list.emplace_back().From(row); });
  }

  // A list is stored as a text with ';' between its elements. `Skip` leaves out empty elements. `Keep` reads
  // empty and unreadable elements as 0, so that the others keep their positions.
  enum class Empty : bool { Skip, Keep };
  std::vector<std::string> Pieces(std::string_view key, Empty empty) const;
  void ReadList(std::string_view key, std::vector<int32_t>& list, Empty empty) const;
  void ReadList(std::string_view key, std::vector<EncryptedInt>& list, Empty empty) const;
  void ReadList(std::string_view key, std::vector<EncryptedFloat>& list, Empty empty) const;
  // Reads a list of records. `parse(record, piece)` reads one element, and returns false to leave it out.
  template <class T, class Parse>
  void ReadRecords(std::string_view key, std::vector<T>& list, Parse parse) const {
    list.clear();
    for (const std::string& piece : Pieces(key, Empty::Skip)) {
      T record;
      Guard(key, [&] {
        if (std::invoke(parse, record, piece)) list.push_back(std::move(record));
      });
    }
  }

  bool Has(std::string_view key) const;
  // Returns the nested table in the column `key` as a row; an empty row if the column holds no table.
  TableRow Sub(std::string_view key) const;
  const engine::ScriptTable& GetTable() const { return table_; }
  // Runs `read` and logs what it throws.
  template <class Call>
  bool Guard(std::string_view key, Call&& read) const {
    try {
      read();
      return true;
    } catch (const std::exception& e) {
      LogUnreadable(key, e.what());
      return false;
    }
  }

 private:
  engine::Value Find(std::string_view key) const;
  void ReadName(std::string_view key, const engine::Type& type, int64_t& number) const;
  void ForEachTable(std::string_view key, const std::function<void(const TableRow&)>& read) const;
  void LogUnreadable(std::string_view key, std::string_view why) const;

  engine::ScriptTable table_;
  std::string_view tableName_;
  int64_t number_;
};

// The parts of a short text with '~' between them.
std::vector<std::string> SplitParts(std::string_view text);

}  // namespace battle
