// Reads records from script tables. A missing key returns an empty value. Fixed-point numbers are stored as
// raw integers.
#pragma once

#include <optional>

#include "core/EncryptedNumber.h"
#include "engine/TypeBuilder.h"
#include "math/LQuaternion.h"
#include "math/LVector3.h"

namespace CommonExtern {

using engine::ScriptFunction;
using engine::ScriptTable;
using engine::Value;
using Lockstep::Math::LFloat;
using Lockstep::Math::LQuaternion;
using Lockstep::Math::LVector3;

// The getters throw for a value that can't be converted. GetXLoosely does the same as GetX.
std::string GetString(const ScriptTable& t, std::string_view key);
int32_t GetInt(const ScriptTable& t, std::string_view key);
bool GetBoolean(const ScriptTable& t, std::string_view key);
inline bool GetBooleanLoosely(const ScriptTable& t, std::string_view key) {
  return GetBoolean(t, key);
}

// These use global functions of the scripts; the result is empty if they don't exist.
std::optional<std::string> ToJson(const ScriptTable& t);
ScriptTable ToLuaTable(std::string_view s);

// Iterates over the array part of a table. The length is read once, when the loop starts.
template <class T>
class ArrayEnumerator {
 public:
  explicit ArrayEnumerator(ScriptTable t) : table_(std::move(t)) {}
  class Iterator {
   public:
    Iterator(const ScriptTable* t, int64_t at) : table_(t), index_(at) {}
    T operator*() const {
      const Value value = (*table_)->Get(index_);
      if constexpr (std::is_arithmetic_v<T>) {
        if (value.IsNone()) throw engine::ConversionError("A list of numbers holds none");
        return value.To<T>();
      } else {
        return value.IsNone() ? T() : T(value.As<T>());
      }
    }
    Iterator& operator++() {
      ++index_;
      return *this;
    }
    bool operator==(const Iterator& other) const { return index_ == other.index_; }

   private:
    const ScriptTable* table_;
    int64_t index_;
  };
  Iterator begin() const { return {&table_, 1}; }
  Iterator end() const { return {&table_, table_->Length() + 1}; }

 private:
  ScriptTable table_;
};

template <class T = ScriptTable>
ArrayEnumerator<T> GetArrayEnumerator(const ScriptTable& t) {
  return ArrayEnumerator<T>(t);
}

template <class Callable, class... A>
requires(!std::is_same_v<Callable, ScriptFunction>) void SafeCall(const Callable& act, A&&... args) {
  if (act) act(std::forward<A>(args)...);
}

// ---- Nothing in the program calls these.
int64_t GetLong(const ScriptTable& t, std::string_view key);
LFloat GetLFloat(const ScriptTable& t, std::string_view key);
float GetFloat(const ScriptTable& t, std::string_view key);
inline std::string GetStringLoosely(const ScriptTable& t, std::string_view key) {
  return GetString(t, key);
}
inline int32_t GetIntLoosely(const ScriptTable& t, std::string_view key) {
  return GetInt(t, key);
}
inline int64_t GetLongLoosely(const ScriptTable& t, std::string_view key) {
  return GetLong(t, key);
}
inline LFloat GetLFloatLoosely(const ScriptTable& t, std::string_view key) {
  return GetLFloat(t, key);
}
inline float GetFloatLoosely(const ScriptTable& t, std::string_view key) {
  return GetFloat(t, key);
}
// These throw unless the value has exactly this type.
LVector3 GetLVector3(const ScriptTable& t, std::string_view key);
LQuaternion GetLQuaternion(const ScriptTable& t, std::string_view key);
bool ContainsKey(const ScriptTable& t, std::string_view key);
// Returns whether the key exists; `val` is set to its value or to an empty one.
template <class T>
bool TryGetValue(const ScriptTable& t, std::string_view key, T& val) {
  const Value value = t->Get(key);
  if constexpr (std::is_same_v<T, ScriptTable>) {
    // A value that isn't a table counts as existing, but `val` is empty.
    const auto* table = value.Find<ScriptTable>();
    val = table ? *table : ScriptTable();
  } else {
    val = value.To<T>();
  }
  return !value.IsNone();
}
// Replaces an existing value; never adds a key.
template <class T>
void SetValue(const ScriptTable& t, std::string_view key, const T& value) {
  if (ContainsKey(t, key)) t->Set(key, Value::Of(value));
}
inline void SetFloat(const ScriptTable& t, std::string_view key, float value) {
  SetValue(t, key, value);
}
ScriptTable DeepCopy(const ScriptTable& t);
std::optional<std::string> DumpToString(const ScriptTable& t);
// The first element for which `predicate` is true, or an empty value.
template <class T = ScriptTable, class Predicate>
T ArrayFindIf(const ScriptTable& t, Predicate&& predicate) {
  for (const T& element : GetArrayEnumerator<T>(t)) {
    if (predicate(element)) return element;
  }
  return T();
}
// Calls the function unless it is empty.
inline void SafeCall(const ScriptFunction& f, std::span<const Value> args) {
  if (f) f(args);
}

}  // namespace CommonExtern
