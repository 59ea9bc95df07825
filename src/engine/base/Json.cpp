#include "engine/base/Json.h"

#include <rapidjson/error/en.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

constexpr size_t kIndexedSize = 16;
constexpr size_t kMaxDepth = 256;

// Receives the parser's events and builds the value tree.
class Builder {
 public:
  explicit Builder(size_t maxValues) : left_(maxValues) {}
  bool Null() { return Take(Json()); }
  bool Bool(bool value) { return Take(Json(value)); }
  // Never called, as numbers come as texts.
  bool Int(int) { return false; }
  bool Uint(unsigned) { return false; }
  bool Int64(int64_t) { return false; }
  bool Uint64(uint64_t) { return false; }
  bool Double(double) { return false; }
  // The reader has checked the form. Whole numbers that fit 64 bits stay exact; what no double can hold is
  // refused.
  bool RawNumber(const char* text, rapidjson::SizeType size, bool) {
    const char* const end = text + size;
    int64_t integer = 0;
    if (const auto result = std::from_chars(text, end, integer);
        result.ec == std::errc{} && result.ptr == end)
      return Take(Json(integer));
    double real = 0;
    return std::from_chars(text, end, real).ec == std::errc{} && Take(Json(real));
  }
  bool String(const char* text, rapidjson::SizeType size, bool) {
    return Take(Json(std::string(text, size)));
  }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    open_.back().key.assign(text, size);
    return true;
  }
  bool StartObject() { return Open(Json::Object()); }
  bool StartArray() { return Open(Json::Array()); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool EndArray(rapidjson::SizeType) { return Close(); }

  Json Result() { return std::move(root_); }
  // Why it has ended the parser's work, or null when that was the number's fault.
  const char* Refusal() const { return refusal_; }

 private:
  struct Level {
    Json container;
    std::string key;
  };
  bool Refuse(const char* reason) {
    refusal_ = reason;
    return false;
  }
  bool Take(Json value) {
    if (left_-- == 0) return Refuse("The document holds too many values.");
    if (open_.empty()) {
      root_ = std::move(value);
    } else if (Level& level = open_.back(); level.container.IsArray()) {
      level.container.Elements().Add(std::move(value));
    } else {
      level.container.Members().Set(level.key, std::move(value));
    }
    return true;
  }
  bool Open(Json container) {
    if (open_.size() >= kMaxDepth) return Refuse("The document is nested too deeply.");
    open_.push_back({std::move(container), {}});
    return true;
  }
  bool Close() {
    Json done = std::move(open_.back().container);
    open_.pop_back();
    return Take(std::move(done));
  }
  Json root_;
  std::vector<Level> open_;
  size_t left_;
  const char* refusal_ = nullptr;
};

template <class Writer>
void WriteValue(Writer& writer, const Json& value, size_t depth) {
  if (depth > kMaxDepth) throw JsonError("JSON is nested too deeply, or holds itself");
  const auto raw = [&](const std::string& text) {
    writer.RawValue(text.data(), text.size(), rapidjson::kNumberType);
  };
  switch (value.Kind()) {
    case JsonKind::Null:
      writer.Null();
      break;
    case JsonKind::Boolean:
      writer.Bool(value.ToBool());
      break;
    case JsonKind::Integer:
      writer.Int64(value.ToInt64());
      break;
    case JsonKind::Single:
    case JsonKind::Double:
      if (!std::isfinite(value.ToDouble())) throw JsonError("JSON has no text for " + value.ToText());
      raw(value.ToText());
      break;
    case JsonKind::String:
      writer.String(value.String().data(), static_cast<rapidjson::SizeType>(value.String().size()));
      break;
    case JsonKind::Array:
      writer.StartArray();
      for (const Json& element : value.Elements().Items()) WriteValue(writer, element, depth + 1);
      writer.EndArray();
      break;
    case JsonKind::Object:
      writer.StartObject();
      for (const auto& [key, member] : value.Members()) {
        writer.Key(key.data(), static_cast<rapidjson::SizeType>(key.size()));
        WriteValue(writer, member, depth + 1);
      }
      writer.EndObject();
      break;
  }
}

template <class Fn>
auto ConvertScalar(const Json& value, const char* target, Fn fn) {
  if (value.IsArray() || value.IsObject()) {
    throw ConversionError(std::string("a JSON ") + (value.IsArray() ? "array" : "object") + " is not " +
                          target);
  }
  return fn();
}

}  // namespace

Json::Json(std::shared_ptr<JsonArray> array) {
  if (array) value_ = std::move(array);
}
Json::Json(std::shared_ptr<JsonObject> object) {
  if (object) value_ = std::move(object);
}

Json Json::Array(std::initializer_list<Json> elements) {
  auto array = std::make_shared<JsonArray>();
  array->Replace(elements);
  return array;
}

Json Json::Object(std::initializer_list<std::pair<std::string, Json>> members) {
  auto object = std::make_shared<JsonObject>();
  for (const auto& [key, value] : members) object->Set(key, value);
  return object;
}

Json Json::Parse(std::string_view text, size_t maxValues) {
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Reader reader;
  Builder builder(maxValues);
  const auto result =
      reader.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag>(stream, builder);
  if (!result) {
    const std::string_view before = text.substr(0, result.Offset());
    const size_t lineStart = before.rfind('\n');
    const size_t column = before.size() - (lineStart == std::string_view::npos ? 0 : lineStart + 1) + 1;
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    throw JsonError("line " + std::to_string(line) + ", column " + std::to_string(column) + ": " +
                    (builder.Refusal() ? builder.Refusal() : rapidjson::GetParseError_En(result.Code())));
  }
  return builder.Result();
}

std::string Json::Write(bool indented) const {
  rapidjson::StringBuffer buffer;
  if (indented) {
    rapidjson::PrettyWriter<rapidjson::StringBuffer> writer(buffer);
    writer.SetIndent(' ', 2);
    WriteValue(writer, *this, 0);
  } else {
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    WriteValue(writer, *this, 0);
  }
  return {buffer.GetString(), buffer.GetSize()};
}

const std::string& Json::String() const {
  if (const auto* text = std::get_if<std::string>(&value_)) return *text;
  throw JsonError("The JSON value is not a text");
}

const std::shared_ptr<JsonArray>& Json::ArrayPointer() const {
  if (const auto* array = std::get_if<std::shared_ptr<JsonArray>>(&value_)) return *array;
  throw JsonError("The JSON value is not an array");
}

const std::shared_ptr<JsonObject>& Json::ObjectPointer() const {
  if (const auto* object = std::get_if<std::shared_ptr<JsonObject>>(&value_)) return *object;
  throw JsonError("The JSON value is not an object");
}

JsonArray& Json::Elements() const {
  return *ArrayPointer();
}

JsonObject& Json::Members() const {
  return *ObjectPointer();
}

bool Json::ToBool() const {
  return ConvertScalar(*this, "a truth value", [&] {
    if (IsString()) return ParseBool(String());
    if (const auto* flag = std::get_if<bool>(&value_)) return *flag;
    return ToDouble() != 0;
  });
}

int32_t Json::ToInt32() const {
  return ConvertScalar(*this, "an integer",
                       [&] { return IsString() ? ParseInt32(String()) : RoundToInt32(ToDouble()); });
}

int64_t Json::ToInt64() const {
  return ConvertScalar(*this, "an integer", [&] {
    if (const auto* integer = std::get_if<int64_t>(&value_)) return *integer;
    return IsString() ? ParseInt64(String()) : RoundToInt64(ToDouble());
  });
}

float Json::ToFloat() const {
  if (const auto* single = std::get_if<float>(&value_)) return *single;
  if (IsString()) return ParseFloat(String());
  return static_cast<float>(ToDouble());
}

double Json::ToDouble() const {
  return ConvertScalar(*this, "a number", [&]() -> double {
    switch (Kind()) {
      case JsonKind::Boolean:
        return std::get<bool>(value_) ? 1 : 0;
      case JsonKind::Integer:
        return static_cast<double>(std::get<int64_t>(value_));
      case JsonKind::Single:
        return std::get<float>(value_);
      case JsonKind::Double:
        return std::get<double>(value_);
      case JsonKind::String:
        return ParseDouble(std::get<std::string>(value_));
      default:
        return 0;
    }
  });
}

std::string Json::ToText() const {
  return ConvertScalar(*this, "a text", [&]() -> std::string {
    switch (Kind()) {
      case JsonKind::Boolean:
        return engine::ToText(std::get<bool>(value_));
      case JsonKind::Integer:
        return engine::ToText(std::get<int64_t>(value_));
      case JsonKind::Single:
        return engine::ToText(std::get<float>(value_));
      case JsonKind::Double:
        return engine::ToText(std::get<double>(value_));
      case JsonKind::String:
        return std::get<std::string>(value_);
      default:
        return {};
    }
  });
}

const Json& Json::operator[](std::string_view key) const {
  return Members().Get(key);
}
const Json& Json::operator[](size_t index) const {
  return Elements().At(index);
}

Json Json::Clone() const {
  if (IsArray()) {
    Json copy = Array();
    copy.Elements().Reserve(Elements().Size());
    for (const Json& element : Elements()) copy.Elements().Add(element.Clone());
    return copy;
  }
  if (IsObject()) {
    Json copy = Object();
    for (const auto& [key, value] : Members()) copy.Members().Set(key, value.Clone());
    return copy;
  }
  return *this;
}

bool Json::operator==(const Json& other) const {
  if (IsNumber() && other.IsNumber()) {
    if (Kind() == JsonKind::Integer && other.Kind() == JsonKind::Integer) return ToInt64() == other.ToInt64();
    return ToDouble() == other.ToDouble();
  }
  return value_ == other.value_;
}

Json& JsonArray::At(size_t index) {
  if (index >= items_.size()) throw JsonError("JSON array has no element " + std::to_string(index));
  return items_[index];
}

void JsonArray::Add(Json value) {
  items_.push_back(std::move(value));
  ++version_;
}

void JsonArray::Insert(size_t index, Json value) {
  if (index > items_.size()) throw JsonError("JSON array has no place " + std::to_string(index));
  items_.insert(items_.begin() + static_cast<ptrdiff_t>(index), std::move(value));
  ++version_;
}

void JsonArray::RemoveAt(size_t index) {
  At(index);
  items_.erase(items_.begin() + static_cast<ptrdiff_t>(index));
  ++version_;
}

void JsonArray::Replace(std::vector<Json> items) {
  items_ = std::move(items);
  ++version_;
}

size_t JsonObject::IndexOf(std::string_view key) const {
  if (!index_.empty()) {
    const auto found = index_.find(std::string(key));
    return found == index_.end() ? items_.size() : found->second;
  }
  size_t index = 0;
  while (index < items_.size() && items_[index].key != key) ++index;
  return index;
}

const Json* JsonObject::Find(std::string_view key) const {
  const size_t index = IndexOf(key);
  return index < items_.size() ? &items_[index].value : nullptr;
}

const Json& JsonObject::Get(std::string_view key) const {
  static const Json kNone;
  const Json* value = Find(key);
  return value ? *value : kNone;
}

void JsonObject::Set(std::string_view key, Json value) {
  if (Json* old = Find(key)) {
    *old = std::move(value);
  } else {
    items_.push_back({std::string(key), std::move(value)});
    if (!index_.empty()) {
      index_.emplace(key, items_.size() - 1);
    } else if (items_.size() > kIndexedSize) {
      for (size_t i = 0; i < items_.size(); ++i) index_.emplace(items_[i].key, i);
    }
  }
  ++version_;
}

void JsonObject::Add(std::string_view key, Json value) {
  if (Contains(key)) throw JsonError("The JSON object has the key \"" + std::string(key) + "\" already");
  Set(key, std::move(value));
}

bool JsonObject::Remove(std::string_view key) {
  const size_t index = IndexOf(key);
  if (index == items_.size()) return false;
  items_.erase(items_.begin() + static_cast<ptrdiff_t>(index));
  if (!index_.empty()) {
    index_.clear();
    for (size_t i = 0; i < items_.size() && items_.size() > kIndexedSize; ++i)
      index_.emplace(items_[i].key, i);
  }
  ++version_;
  return true;
}

void JsonObject::Clear() {
  items_.clear();
  index_.clear();
  ++version_;
}

}  // namespace engine
