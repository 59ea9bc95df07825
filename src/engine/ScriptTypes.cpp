/*
 * Converts between script values and JSON, and gives scripts access to arrays, JSON containers,
 * tables and functions through metamethods. JSON containers reach scripts as pointers, while a
 * script table is copied into new JSON. That copy alternates between ReadItem, which guards
 * against cycles and depth, and ReadTable, which chooses between array and object. The
 * DescribeType overloads register operators that share the index rules of PositionOf: positions
 * count from 0, reading outside gives nothing, and writing outside throws.
 */
#include "engine/ScriptTypes.h"

#include <algorithm>
#include <map>

#include "engine/TypeBuilder.h"

namespace engine {
namespace {

// The list position that `key`, a script's index, stands for. None for a text, or for a number outside the
// list.
std::optional<size_t> PositionOf(const Value& key, size_t size) {
  if (!key.IsNumber()) return {};
  const double position = key.ToDouble();
  // Checked before truncating, and negated so that NaN fails too. For size 3, 2.9 gives position
  // 2, while 3 and -0.5 give none.
  if (!(position >= 0 && position < static_cast<double>(size))) return {};
  return TruncateTo<size_t>(position);
}

size_t CheckedPosition(const Value& key, size_t size) {
  if (const auto position = PositionOf(key, size)) return *position;
  throw ConversionError(Format("[{0}] is outside an array of {1}", key.ToText(), size));
}

Json FindNamed(const JsonArray& array, const std::string& name) {
  for (const Json& item : array.Items()) {
    // The first item with the name wins; items that are not objects are passed over.
    if (item.IsObject() && item.Members().Get("name") == Json(name)) return item.Members().Get("value");
  }
  return {};
}

// `around` holds the tables that contain `value`, outermost first.
Json ReadItem(const Value& value, std::vector<ScriptTable>& around);

// An array when the keys of the table are exactly 1 to n, else an object with its members sorted by name. The
// empty table is an object.
Json ReadTable(const ScriptTable& table, std::vector<ScriptTable>& around) {
  std::map<std::string, Json> members;
  bool isArray = true;
  table->ForEach([&](const Value& key, const Value& value) {
    isArray = isArray && key.IsNumber();
    // Keys become texts, so the number 1 and the text "1" collide and the pair visited first is
    // kept. The text key also rules out an array.
    members.emplace(key.ToText(), ReadItem(value, around));
    return true;
  });
  std::vector<Json> elements;
  while (isArray && elements.size() < members.size()) {
    // Looks up each number by its text, as the map sorts "10" before "2". Keys 1 and 2 give an
    // array; with keys 1 and 3, "2" is missing and the table becomes an object.
    const auto next = members.find(ToText(static_cast<int64_t>(elements.size() + 1)));
    isArray = next != members.end();
    // Copied, not moved: if a later number is missing, the object below still needs every member.
    if (isArray) elements.push_back(next->second);
  }
  if (isArray && !elements.empty()) {
    Json array = Json::Array();
    array.Elements().Replace(std::move(elements));
    return array;
  }
  Json object = Json::Object();
  for (auto& [name, value] : members) object.Members().Set(name, std::move(value));
  return object;
}

Json ReadItem(const Value& value, std::vector<ScriptTable>& around) {
  constexpr size_t kMostDepth = 64;
  const auto* const table = value.Find<ScriptTable>();
  if (!table) return value.To<Json>();
  // Only the tables on the way down to this one count, so a table may appear twice side by side
  // and is then copied twice.
  if (std::ranges::find(around, *table) != around.end())
    throw ConversionError("The table contains itself, so JSON can't hold it");
  // 64 nested tables pass; the 65th throws.
  if (around.size() == kMostDepth) throw ConversionError("The table is too deep for JSON");
  around.push_back(*table);
  Json json = ReadTable(*table, around);
  // An error skips this, which does no harm: the list lives only as long as the one conversion
  // that made it.
  around.pop_back();
  return json;
}

std::string WriteJson(const Json& json) {
  return json.Write();
}

}  // namespace

Value ValueTraits<Json>::To(const Json& json) {
  switch (json.Kind()) {
    case JsonKind::Null:
      return {};
    case JsonKind::Boolean:
      return Value::Of(json.ToBool());
    case JsonKind::Integer:
      return Value::Of(json.ToInt64());
    case JsonKind::Single:
    case JsonKind::Double:
      // Both precisions reach scripts as double.
      return Value::Of(json.ToDouble());
    case JsonKind::String:
      return Value::Of(json.String());
    case JsonKind::Array:
      // Passes on the pointer instead of building a script table; ValueTraits<Json>::From takes
      // the same pointer type back.
      return Value::Of(json.ArrayPointer());
    case JsonKind::Object:
      return Value::Of(json.ObjectPointer());
  }
  return {};
}

Json ValueTraits<Json>::From(const Value& value) {
  if (value.IsNone()) return {};
  switch (value.GetScalar()) {
    case Type::Scalar::Boolean:
      return value.ToBool();
    case Type::Scalar::Signed:
    case Type::Scalar::Unsigned:
      return value.ToInt64();
    case Type::Scalar::Single:
      return static_cast<float>(value.ToDouble());
    case Type::Scalar::Double: {
      // Scripts have only doubles, so a whole number is stored as an integer.
      const double number = value.ToDouble();
      const auto whole = TruncateTo<int64_t>(number);
      // 3.0 truncates to 3, compares equal and becomes an integer; 2.5 gives 2 and stays a double,
      // as does NaN, which equals nothing.
      if (static_cast<double>(whole) == number && IsExactInDouble(whole)) return whole;
      return number;
    }
    case Type::Scalar::Text:
      return value.ToText();
    case Type::Scalar::None:
      break;
  }
  if (value.Find<ScriptTable>()) {
    std::vector<ScriptTable> around;
    return ReadItem(value, around);
  }
  // What is neither a scalar, a table nor a JsonArray is taken for a JsonObject.
  if (value.Find<JsonArray>()) return value.As<std::shared_ptr<JsonArray>>();
  return value.As<std::shared_ptr<JsonObject>>();
}

void DescribeType(TypeBuilder<ValueArray>& type) {
  const auto length = [](ValueArray& array) { return static_cast<int32_t>(array.Size()); };
  type.Name("Engine.Array").Constructor([]() -> std::shared_ptr<ValueArray> {
    return std::make_shared<OwnArray>();
  });
  type.Property("Length", length).Method("__len", length);
  type.Method("__index", [](ValueArray& array, const Value& key) {
    const auto position = PositionOf(key, array.Size());
    return position ? array.Get(*position) : Value();
  });
  type.Method("__newindex", [](ValueArray& array, const Value& key, const Value& value) {
    // The size is no valid position either, so scripts can't append by writing one past the end.
    array.Set(CheckedPosition(key, array.Size()), value);
  });
}

void DescribeType(TypeBuilder<JsonArray>& type) {
  type.In("Engine");
  type.Method("__len", [](JsonArray& array) { return static_cast<int32_t>(array.Size()); });
  // A list of {name, value} can also be indexed by name: online matches deliver the parameters of input
  // events in this form.
  type.Method("__index", [](JsonArray& array, const Value& key) {
    if (const auto* const name = key.Find<std::string>()) return FindNamed(array, *name);
    const auto position = PositionOf(key, array.Size());
    return position ? array.At(*position) : Json();
  });
  type.Method("__newindex", [](JsonArray& array, const Value& key, const Json& value) {
    // Names work for reading only: a text key has no position, so writing with one throws.
    array.At(CheckedPosition(key, array.Size())) = value;
  });
  type.StaticMethod("__tostring", &WriteJson);
}

void DescribeType(TypeBuilder<JsonObject>& type) {
  type.In("Engine");
  type.Method("__len", [](JsonObject& object) { return static_cast<int32_t>(object.Size()); });
  type.Method("__index", [](JsonObject& object, const std::string& key) { return object.Get(key); });
  // Takes a Value, not Json, to tell the script's empty value apart: assigning it removes the
  // member instead of storing a null.
  type.Method("__newindex", [](JsonObject& object, const std::string& key, const Value& value) {
    if (value.IsNone()) {
      object.Remove(key);
    } else {
      object.Set(key, value.To<Json>());
    }
  });
  type.StaticMethod("__tostring", &WriteJson);
}

void DescribeType(TypeBuilder<ScriptTable>& type) {
  type.Name("Engine.Table");
}

void DescribeType(TypeBuilder<ScriptFunction>& type) {
  // Static, as both operands are passed as plain parameters: `a + b` keeps the order a, b, and `a
  // - b` removes b from a.
  type.Name("Engine.Function").StaticMethod("__add", &JoinCallables).StaticMethod("__sub", &RemoveCallable);
}

void RegisterScriptTypes() {
  // Scripts can use these types' operators only after this has run; a type added here needs its
  // own DescribeType.
  AddTypes<ValueArray, JsonArray, JsonObject, ScriptTable, ScriptFunction>();
}

}  // namespace engine
