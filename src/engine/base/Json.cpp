/*
 * Turns JSON text into `Json` values and back, converts scalars, and implements the shared arrays
 * and objects. For parsing, half surrogates are mended first, then the parser's events go through
 * `ParserEvents` into a `JsonBuilder`, which keeps the limits and holds the result. A number with
 * too large an exponent can cause a second pass over rewritten text. Writing walks the value
 * recursively. Adding, replacing and removing items raises a container's `version_`, by which
 * iterators notice that it changed during a walk.
 */
#include "engine/base/Json.h"

#include <rapidjson/error/en.h>
#include <rapidjson/prettywriter.h>
#include <rapidjson/reader.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "engine/base/Convert.h"
#include "engine/base/JsonBuilder.h"

namespace engine {
namespace {

// Largest object that is searched in order. The 17th member makes `Set` build the hash index.
constexpr size_t kIndexedSize = 16;
// Deepest nesting that `Write` accepts, as a container that holds itself would never end.
constexpr size_t kDeepestWritten = 256;

// Hands the parser's events to the builder.
class ParserEvents {
 public:
  ParserEvents(JsonBuilder& builder, bool dropsHugeNumbers)
      : builder_(builder), dropsHugeNumbers_(dropsHugeNumbers) {}
  // What a handler returns goes to the parser: false stops it, and `ParseJson` then reports the
  // builder's refusal.
  bool Null() { return builder_.Add({}); }
  bool Bool(bool value) { return builder_.Add(value); }
  // Never called, as numbers come as texts.
  bool Int(int) { return false; }
  bool Uint(unsigned) { return false; }
  bool Int64(int64_t) { return false; }
  bool Uint64(uint64_t) { return false; }
  bool Double(double) { return false; }
  // The parser has already checked the number's form. Whole numbers that fit 64 bits stay exact; numbers that
  // no double can hold are refused.
  bool RawNumber(const char* text, rapidjson::SizeType size, bool) {
    const char* const end = text + size;
    int64_t integer = 0;
    // The whole text must be used up: for 1.5 the reading stops at the point, and
    // 9223372036854775808 overflows, so both go on to be read as doubles.
    if (const auto result = std::from_chars(text, end, integer);
        result.ec == std::errc{} && result.ptr == end)
      return builder_.Add(integer);
    double real = 0;
    if (FromChars(text, end, real).ec == std::errc{}) return builder_.Add(real);
    // The null is added like any other value, so it counts towards the limits and later array
    // elements keep their index. `Refuse` stops the parser only outside shared lists; inside one
    // it leaves out the element.
    return dropsHugeNumbers_ ? builder_.Add({}) : builder_.Refuse("The number is too large.");
  }
  bool String(const char* text, rapidjson::SizeType size, bool) {
    return builder_.Add(std::string(text, size));
  }
  bool Key(const char* text, rapidjson::SizeType size, bool) {
    builder_.SetKey({text, size});
    return true;
  }
  bool StartObject() { return builder_.Open(Json::Object()); }
  bool StartArray() { return builder_.Open(Json::Array()); }
  bool EndObject(rapidjson::SizeType) { return builder_.Close(); }
  bool EndArray(rapidjson::SizeType) { return builder_.Close(); }

 private:
  JsonBuilder& builder_;
  const bool dropsHugeNumbers_;
};

// Whether `text` is a number in JSON's form.
bool IsNumber(std::string_view text) {
  // Removes at most `most` leading characters that are in `characters` and tells whether there
  // were any. If the whole rest matches, the search gives npos, and the text's size bounds the
  // count.
  const auto skip = [&](std::string_view characters, size_t most = std::string_view::npos) {
    const size_t count = std::min(text.find_first_not_of(characters), std::min(text.size(), most));
    text.remove_prefix(count);
    return count > 0;
  };
  constexpr std::string_view kDigits = "0123456789";
  skip("-", 1);
  // A leading 0 stands alone: of 012 only the 0 is taken, and the 12 left over makes the check for
  // the end fail.
  if (!skip("0", 1) && !skip(kDigits)) return false;
  if (skip(".", 1) && !skip(kDigits)) return false;
  if (!skip("eE", 1)) return text.empty();
  skip("+-", 1);
  return skip(kDigits) && text.empty();
}

// Writes a number in a form that the parser accepts: it refuses large exponents and long numbers even when
// their value is small, as in 0e999. Returns "null" if no double can hold the value.
std::string Respell(std::string_view number) {
  const char* const end = number.data() + number.size();
  int64_t integer = 0;
  const auto whole = std::from_chars(number.data(), end, integer);
  // Malformed numbers are returned unchanged, so that the parser still reports them. Whole numbers
  // that fit 64 bits are kept too, as a double could lose their last digits.
  if (!IsNumber(number) || (whole.ec == std::errc{} && whole.ptr == end)) return std::string(number);
  double real = 0;
  if (FromChars(number.data(), end, real).ec != std::errc{}) return "null";
  // The shortest scientific form of a double has at most 24 characters, as in
  // -2.2250738585072014e-308. For example, 100e0 is read as 100 and written as 1e+02.
  std::array<char, 32> text;
  return {text.data(), std::to_chars(text.begin(), text.end(), real, std::chars_format::scientific).ptr};
}

// Replaces numbers that no double can hold by null. The builder can't do it: the parser refuses a document
// with a huge exponent before it passes the number on.
std::string DropHugeNumbers(std::string_view text) {
  std::string kept;
  bool inText = false;
  for (size_t at = 0; at < text.size();) {
    const bool isNumber = !inText && (text[at] == '-' || (text[at] >= '0' && text[at] <= '9'));
    if (isNumber) {
      // Takes the whole run of number characters, so that a malformed number like 1-2 stays in one
      // piece. At the end of the text the search gives npos, and `substr` cuts the length to what
      // is left.
      const std::string_view number = text.substr(at, text.find_first_not_of("+-.0123456789eE", at) - at);
      kept += Respell(number);
      at += number.size();
    } else {
      if (text[at] == '"') inText = !inText;
      // Inside a text, a backslash is copied together with the character after it, so that an
      // escaped quote doesn't end the text.
      const size_t length = inText && text[at] == '\\' ? 2 : 1;
      kept += text.substr(at, length);
      at += length;
    }
  }
  return kept;
}

// The code unit of an escape like "\u00E9" at `at`; 0 when there is no escape.
uint32_t ReadCodeUnit(std::string_view text, size_t at) {
  constexpr size_t kLength = 6;
  uint32_t unit = 0;
  if (text.substr(at, 2) != "\\u" || text.size() - at < kLength) return 0;
  const auto result = std::from_chars(text.data() + at + 2, text.data() + at + kLength, unit, 16);
  return result.ptr == text.data() + at + kLength ? unit : 0;
}

// Replaces half surrogate pairs by U+FFFD, as the parser refuses a document with one. Servers send them for
// names that were cut inside an emoji. All other characters keep their position.
std::string_view MendSurrogates(std::string_view text, std::string& mended) {
  constexpr std::string_view kReplacement = "\\uFFFD";
  const auto isHigh = [](uint32_t unit) { return unit >= 0xD800 && unit < 0xDC00; };
  const auto isLow = [](uint32_t unit) { return unit >= 0xDC00 && unit < 0xE000; };
  std::vector<size_t> halves;
  for (size_t at = text.find('\\'); at < text.size(); at = text.find('\\', at)) {
    const uint32_t unit = ReadCodeUnit(text, at);
    // A high half is found only if its six characters are there, so the position after it is at
    // most the end of the text. `ReadCodeUnit` accepts that; `substr` would throw beyond it.
    if (isHigh(unit) && isLow(ReadCodeUnit(text, at + kReplacement.size()))) {
      // Passes over both halves of a whole pair. Otherwise the second would be met next and taken
      // for a lone low half.
      at += 2 * kReplacement.size();
      continue;
    }
    if (isHigh(unit) || isLow(unit)) halves.push_back(at);
    at += 2;
  }
  if (halves.empty()) return text;
  mended = text;
  // The replacement is as long as the escape it overwrites, so the positions collected before stay
  // right during the loop.
  for (const size_t at : halves) mended.replace(at, kReplacement.size(), kReplacement);
  return mended;
}

// Keeps texts that aren't valid UTF-8 as they are, and so does the parser: stored values must read back the
// same. Texts for others go through `MendUtf8` where they leave.
template <class Writer>
void WriteValue(Writer& writer, const Json& value, size_t depth) {
  if (depth > kDeepestWritten) throw JsonError("JSON is nested too deeply, or holds itself");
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
      // Must come before `raw`, which puts its text into the output unchecked: NaN and infinity
      // would make the document invalid.
      if (!std::isfinite(value.ToDouble())) throw JsonError("JSON has no text for " + value.ToText());
      // `ToText` formats a single as a float. Widened to a double first, 0.1 would be
      // 0.10000000149011612.
      raw(value.ToText());
      break;
    case JsonKind::String: {
      const std::string& text = value.String();
      writer.String(text.data(), static_cast<rapidjson::SizeType>(text.size()));
      break;
    }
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

// Guards a conversion: a container throws an error like "a JSON array is not a number" before `fn`
// runs, so `fn` has only scalars and null to handle.
template <class Fn>
auto ConvertScalar(const Json& value, const char* target, Fn fn) {
  if (value.IsArray() || value.IsObject()) {
    throw ConversionError(std::string("a JSON ") + (value.IsArray() ? "array" : "object") + " is not " +
                          target);
  }
  return fn();
}

}  // namespace

// A null pointer gives a null value and not an array, because `Elements` dereferences the pointer
// without a check. The same holds for objects below.
Json::Json(std::shared_ptr<JsonArray> array) {
  if (array) value_ = std::move(array);
}
Json::Json(std::shared_ptr<JsonObject> object) {
  if (object) value_ = std::move(object);
}

// The elements are copied, but containers among them stay shared with the caller's values.
Json Json::Array(std::initializer_list<Json> elements) {
  auto array = std::make_shared<JsonArray>();
  array->Replace(elements);
  return array;
}

Json Json::Object(std::initializer_list<std::pair<std::string, Json>> members) {
  auto object = std::make_shared<JsonObject>();
  // With `Set`, a repeated key keeps its first position and takes its last value.
  for (const auto& [key, value] : members) object->Set(key, value);
  return object;
}

Json Json::Parse(std::string_view text, size_t maxValues) {
  return ParseJson(text, {.values = maxValues});
}

Json ParseJson(std::string_view text, const JsonLimits& limits) {
  constexpr std::string_view kMark = "\xEF\xBB\xBF";
  // The UTF-8 byte order mark is no part of the JSON grammar. Columns in error messages are
  // counted without it.
  if (text.starts_with(kMark)) text.remove_prefix(kMark.size());
  // Must live until the end of the function, as `text` may point into it from the next line on.
  std::string mended;
  text = MendSurrogates(text, mended);
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Reader reader;
  JsonBuilder builder(limits);
  ParserEvents events(builder, limits.dropsHugeNumbers);
  // The iterative mode keeps the document's nesting off the call stack, so that deep input reaches
  // the builder's depth limit and not a stack overflow. Numbers come as texts, so that `RawNumber`
  // can choose between integer and double.
  const auto result =
      reader.Parse<rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag>(stream, events);
  // The second pass runs with the flag off, so it can't start a third. The other limits stay the
  // same.
  if (result.Code() == rapidjson::kParseErrorNumberTooBig && limits.dropsHugeNumbers)
    return ParseJson(DropHugeNumbers(text), {limits.values, limits.depth, false, limits.lists});
  if (!result) {
    const std::string_view before = text.substr(0, result.Offset());
    const size_t lineStart = before.rfind('\n');
    const size_t column = before.size() - (lineStart == std::string_view::npos ? 0 : lineStart + 1) + 1;
    const auto line = std::count(before.begin(), before.end(), '\n') + 1;
    // When the builder stops the parser, the parser knows only that it was stopped, so the
    // builder's reason goes first.
    throw JsonError(
        "line " + std::to_string(line) + ", column " + std::to_string(column) + ": " +
        (builder.GetRefusal() ? builder.GetRefusal() : rapidjson::GetParseError_En(result.Code())));
  }
  return builder.TakeResult();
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

// The array can be edited even through a const `Json`, as the value holds only a pointer to it.
// Each copy of the value sees the edit.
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
  // The way through a double loses nothing here, as a double holds each 32-bit integer exactly.
  return ConvertScalar(*this, "an integer",
                       [&] { return IsString() ? ParseInt32(String()) : RoundToInt32(ToDouble()); });
}

int64_t Json::ToInt64() const {
  return ConvertScalar(*this, "an integer", [&] {
    // Returned without the way through a double, which would turn 9007199254740993 into
    // 9007199254740992.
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
      // Only null gets here, as `ConvertScalar` has already thrown for containers.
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

// Copying a `Json` shares its containers, so this builds new ones on each level. A container that
// occurs twice in the value becomes two separate ones.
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
    // Integers are compared as such, because large ones that differ can round to the same double.
    // Mixed kinds are compared as doubles, so 1 equals 1.0; the variant's own comparison would
    // tell them apart by kind.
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

void JsonArray::RemoveAt(size_t index) {
  // Called for its range check, as `erase` needs a valid position.
  At(index);
  items_.erase(items_.begin() + static_cast<ptrdiff_t>(index));
  ++version_;
}

void JsonArray::Replace(std::vector<Json> items) {
  items_ = std::move(items);
  ++version_;
}

// Returns the size of `items_` if the key is missing. An index that isn't empty holds all keys, so
// a miss there needs no search in order.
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
  // Shared by all lookups that fail, so a missing member looks like one that is null; `Find` tells
  // them apart. A reference to a real member lasts only until members are added or removed.
  static const Json kNone;
  const Json* value = Find(key);
  return value ? *value : kNone;
}

void JsonObject::Set(std::string_view key, Json value) {
  if (Json* old = Find(key)) {
    *old = std::move(value);
  } else {
    items_.push_back({std::string(key), std::move(value)});
    // The new member is already in `items_`, so its position is the size less one. When the index
    // is first built, the loop below enters all members, the new one included.
    if (!index_.empty()) {
      index_.emplace(key, items_.size() - 1);
    } else if (items_.size() > kIndexedSize) {
      for (size_t i = 0; i < items_.size(); ++i) index_.emplace(items_[i].key, i);
    }
  }
  // Raised for a replaced value too, so setting even an existing key during a walk makes the
  // iterator throw.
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
  // Erasing moves all later members down by one, which makes their stored positions wrong, so the
  // index is built anew. With 16 members or fewer left it stays empty, and searches go in order
  // again.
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
  // Must be emptied along with `items_`, since `IndexOf` trusts any index that isn't empty.
  index_.clear();
  ++version_;
}

}  // namespace engine
