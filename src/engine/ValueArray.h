// Lists of the program as scripts see them: array objects that count from 0.
// Where the program takes a list, a script may also pass a table.
#pragma once

#include <vector>

#include "engine/Script.h"
#include "engine/Value.h"

namespace engine {

struct ValueArray {
  std::vector<Value> items;
};

// Throws the error `item` of one element again for the whole `list`, with the element's number from 1.
[[noreturn]] void ThrowMismatch(const Value& list, size_t number, const MismatchError& item);

template <class T>
struct ValueTraits<std::vector<T>> {
  static constexpr ParameterKind kKind = ParameterKind::Table;
  static const Type* GetType() { return &TypeOf<ValueArray>(); }
  static Value To(const std::vector<T>& list) {
    auto array = std::make_shared<ValueArray>();
    array->items.reserve(list.size());
    for (const auto& item : list) array->items.push_back(Value::Of(static_cast<const T&>(item)));
    return Value::Of(std::move(array));
  }
  static std::vector<T> Strict(const Value& value) {
    return Read(value, [](const Value& item) -> T { return item.As<T>(); });
  }
  static std::vector<T> From(const Value& value) {
    return Read(value, [](const Value& item) -> T { return item.To<T>(); });
  }

 private:
  template <class Convert>
  static std::vector<T> Read(const Value& value, Convert&& convert) {
    std::vector<T> list;
    if (value.IsNone()) return list;
    const auto* array = value.Find<ValueArray>();
    const auto* table = value.Find<ScriptTable>();
    if (!array && !table) ThrowMismatch(value, TypeOf<ValueArray>());
    try {
      if (array) {
        for (const Value& item : array->items) list.push_back(convert(item));
      } else {
        const int64_t length = (*table)->Length();
        for (int64_t i = 1; i <= length; ++i) list.push_back(convert((*table)->Get(i)));
      }
    } catch (const MismatchError& item) {
      ThrowMismatch(value, list.size() + 1, item);
    }
    return list;
  }
};

}  // namespace engine
