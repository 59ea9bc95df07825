// Lists of the program as scripts see them: array objects that count from 0.
// Where the program takes a list, a script may also pass a table.
#pragma once

#include <vector>

#include "engine/Script.h"
#include "engine/Value.h"

namespace engine {

class ValueArray {
 public:
  virtual ~ValueArray() = default;
  virtual size_t Size() const = 0;
  // `position` is below Size().
  virtual Value Get(size_t position) const = 0;
  virtual void Set(size_t position, const Value& value) = 0;
  virtual void Add(const Value& value) = 0;
  virtual void Clear() = 0;
};

// An array that owns its items.
class OwnArray final : public ValueArray {
 public:
  size_t Size() const override { return items.size(); }
  Value Get(size_t position) const override { return items[position]; }
  void Set(size_t position, const Value& value) override { items[position] = value; }
  void Add(const Value& value) override { items.push_back(value); }
  void Clear() override { items.clear(); }
  std::vector<Value> items;
};

// Lets scripts use `list`, a part of `owner`. With an empty `owner` the list must outlive every use.
template <class T>
class InnerArray final : public ValueArray, public std::enable_shared_from_this<InnerArray<T>> {
 public:
  InnerArray(const Value& owner, std::vector<T>& list) : list_(Value::KeepPart(owner, list)) {}
  size_t Size() const override { return List().size(); }
  Value Get(size_t position) const override {
    if constexpr (requires { ValueTraits<T>::kIsRecord; }) {
      if (!TypeOf<T>().IsCopied())
        return Value::KeepPart(TypeOf<T>(), std::make_shared<Item>(this->shared_from_this(), position));
    }
    return Value::Of(static_cast<const T&>(List()[position]));
  }
  void Set(size_t position, const Value& value) override { List()[position] = value.To<T>(); }
  void Add(const Value& value) override { List().push_back(value.To<T>()); }
  void Clear() override { List().clear(); }

 private:
  // Finds the record at `position` at each use, as the list moves its records when it grows.
  struct Item final : PartPlace {
    Item(std::shared_ptr<const InnerArray> a, size_t p) : array(std::move(a)), position(p) {}
    void* Get() const override {
      auto* const list = array->list_.template Find<std::vector<T>>();
      return list && position < list->size() ? &(*list)[position] : nullptr;
    }
    std::shared_ptr<const InnerArray> array;
    size_t position;
  };

  std::vector<T>& List() const {
    if (auto* const list = list_.template Find<std::vector<T>>()) return *list;
    throw GoneReference("the object was destroyed");
  }
  // A Value, not a pointer: the vector's address changes when its owner is an item of a list that grows.
  const Value list_;
};

// Throws a MismatchError for `list`. Its message names the wrong element by `number`, counted from 1, and
// repeats the message of `item`.
[[noreturn]] void ThrowMismatch(const Value& list, size_t number, const MismatchError& item);

template <class T>
struct ValueTraits<std::vector<T>> {
  static constexpr ParameterKind kKind = ParameterKind::Table;
  static constexpr const Type* GetType() { return &TypeOf<ValueArray>(); }
  static Value To(const std::vector<T>& list) {
    auto array = std::make_shared<OwnArray>();
    array->items.reserve(list.size());
    for (const auto& item : list) array->items.push_back(Value::Of(static_cast<const T&>(item)));
    return Value::KeepShared<ValueArray>(std::move(array));
  }
  static Value Inside(const Value& owner, std::vector<T>& list) {
    if (owner.IsCopy()) return To(list);
    return Value::KeepShared<ValueArray>(std::make_shared<InnerArray<T>>(owner, list));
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
    const size_t size = array ? array->Size() : static_cast<size_t>((*table)->Length());
    for (size_t i = 0; i < size; ++i) {
      const Value item = array ? array->Get(i) : (*table)->Get(static_cast<int64_t>(i) + 1);
      // Skip destroyed objects.
      if (std::is_pointer_v<T> && item.IsNone()) continue;
      try {
        list.push_back(convert(item));
      } catch (const MismatchError& error) {
        ThrowMismatch(value, i + 1, error);
      }
    }
    return list;
  }
};

// The table or array that a caller passes to a function for its results. Without one `Add` does nothing.
class FilledList {
 public:
  FilledList() = default;
  explicit FilledList(std::shared_ptr<ValueArray> array) : array_(std::move(array)) {}
  explicit FilledList(ScriptTable table) : table_(std::move(table)) {}
  template <class T>
  void Add(const T& item) const {
    if (array_) array_->Add(Value::Of(item));
    if (table_) table_->Set(table_->Length() + 1, Value::Of(item));
  }
  void Clear() const {
    if (array_) array_->Clear();
    for (int64_t last = table_ ? table_->Length() : 0; last > 0; --last) table_->Set(last, Value());
  }

 private:
  std::shared_ptr<ValueArray> array_;
  ScriptTable table_;
};

template <>
struct ValueTraits<FilledList> {
  static constexpr ParameterKind kKind = ParameterKind::Table;
  static constexpr const Type* GetType() { return &TypeOf<ValueArray>(); }
  static FilledList Strict(const Value& value) {
    if (const auto* table = value.Find<ScriptTable>()) return FilledList(*table);
    return FilledList(value.As<std::shared_ptr<ValueArray>>());
  }
  static FilledList From(const Value& value) { return Strict(value); }
};

}  // namespace engine
