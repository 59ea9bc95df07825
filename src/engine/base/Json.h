// The program's JSON values. Objects keep the order of insertion; objects and arrays are shared by
// reference, as scripts and network callbacks edit them in place.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/Convert.h"

namespace engine {

class JsonArray;
class JsonObject;

class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

enum class JsonKind { Null, Boolean, Integer, Single, Double, String, Array, Object };

class Json {
 public:
  Json() = default;
  Json(std::nullptr_t) {}
  Json(bool value) : value_(value) {}
  template <class Int>
  requires(std::is_integral_v<Int> && !std::is_same_v<Int, bool>) Json(Int value)
      : value_(static_cast<int64_t>(value)) {}
  Json(float value) : value_(value) {}
  Json(double value) : value_(value) {}
  Json(std::string value) : value_(std::move(value)) {}
  Json(std::string_view value) : value_(std::string(value)) {}
  Json(const char* value) : value_(std::string(value)) {}
  Json(std::shared_ptr<JsonArray> array);
  Json(std::shared_ptr<JsonObject> object);

  static Json Array(std::initializer_list<Json> elements = {});
  static Json Object(std::initializer_list<std::pair<std::string, Json>> members = {});

  // Reads one whole document. Throws JsonError with line and column for a fault. Also throws if there are
  // more than `maxValues` values, as even the shortest takes a hundred bytes of memory.
  static Json Parse(std::string_view text, size_t maxValues = SIZE_MAX);
  // Compact text, or indented by two spaces a level.
  std::string Write(bool indented = false) const;

  JsonKind Kind() const { return static_cast<JsonKind>(value_.index()); }
  bool IsNull() const { return Kind() == JsonKind::Null; }
  bool IsNumber() const { return Kind() >= JsonKind::Integer && Kind() <= JsonKind::Double; }
  bool IsString() const { return Kind() == JsonKind::String; }
  bool IsArray() const { return Kind() == JsonKind::Array; }
  bool IsObject() const { return Kind() == JsonKind::Object; }

  // The value itself; another kind throws JsonError.
  const std::string& String() const;
  JsonArray& Elements() const;
  JsonObject& Members() const;
  const std::shared_ptr<JsonArray>& ArrayPointer() const;
  const std::shared_ptr<JsonObject>& ObjectPointer() const;

  // Converted scalars: numbers round to nearest with halves to even, texts are parsed, null gives 0, false
  // or the empty text. Containers and malformed texts throw ConversionError.
  bool ToBool() const;
  int32_t ToInt32() const;
  int64_t ToInt64() const;
  float ToFloat() const;
  double ToDouble() const;
  std::string ToText() const;

  // With a key: the member of an object, or null when there is none. With an index: the element of an array;
  // throws when there is none.
  const Json& operator[](std::string_view key) const;
  const Json& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
  const Json& operator[](size_t index) const;

  // A copy in which every nested object and array is copied too.
  Json Clone() const;

  // Numbers and texts by value, objects and arrays by identity.
  bool operator==(const Json& other) const;

 private:
  std::variant<std::monostate, bool, int64_t, float, double, std::string, std::shared_ptr<JsonArray>,
               std::shared_ptr<JsonObject>>
      value_;
};

// Walks a container and throws when it was changed since the walk began.
template <class Container, class Item>
class JsonIterator {
 public:
  JsonIterator(Container& container, size_t index)
      : container_(&container), index_(index), version_(container.version_) {}
  Item& operator*() const {
    Check();
    return container_->items_[index_];
  }
  Item* operator->() const { return &**this; }
  JsonIterator& operator++() {
    Check();
    ++index_;
    return *this;
  }
  bool operator==(const JsonIterator& other) const {
    Check();
    return index_ == other.index_;
  }

 private:
  void Check() const {
    if (version_ != container_->version_) throw JsonError("A JSON container was changed while it was walked");
  }
  Container* container_;
  size_t index_;
  uint32_t version_;
};

class JsonArray {
 public:
  using Iterator = JsonIterator<JsonArray, Json>;

  size_t Size() const { return items_.size(); }
  Json& At(size_t index);
  void Add(Json value);
  void RemoveAt(size_t index);
  void Reserve(size_t count) { items_.reserve(count); }
  void Replace(std::vector<Json> items);
  const std::vector<Json>& Items() const { return items_; }

  Iterator begin() { return {*this, 0}; }
  Iterator end() { return {*this, items_.size()}; }

 private:
  friend Iterator;
  std::vector<Json> items_;
  uint32_t version_ = 0;
};

class JsonObject {
 public:
  struct Entry {
    std::string key;
    Json value;
  };
  using Iterator = JsonIterator<JsonObject, Entry>;

  size_t Size() const { return items_.size(); }
  bool Contains(std::string_view key) const { return Find(key) != nullptr; }
  const Json* Find(std::string_view key) const;
  Json* Find(std::string_view key) { return const_cast<Json*>(std::as_const(*this).Find(key)); }
  // The member's value, or null when there is none.
  const Json& Get(std::string_view key) const;
  void Set(std::string_view key, Json value);
  // Like Set, but throws if the key exists already.
  void Add(std::string_view key, Json value);
  bool Remove(std::string_view key);
  void Clear();

  Iterator begin() { return {*this, 0}; }
  Iterator end() { return {*this, items_.size()}; }

 private:
  friend Iterator;
  size_t IndexOf(std::string_view key) const;

  std::vector<Entry> items_;
  // Filled only for large objects; small ones are searched in order.
  std::unordered_map<std::string, size_t> index_;
  uint32_t version_ = 0;
};

}  // namespace engine
