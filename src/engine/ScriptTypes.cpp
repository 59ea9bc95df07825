#include "engine/ScriptTypes.h"

#include <map>

#include "engine/TypeBuilder.h"

namespace engine {
namespace {

// The list position that `key`, a script's index, stands for. None for a text, or for a number outside the
// list.
std::optional<size_t> PositionOf(const Value& key, size_t size) {
  if (!key.IsNumber()) return {};
  const double position = key.ToDouble();
  if (!(position >= 0 && position < static_cast<double>(size))) return {};
  return TruncateTo<size_t>(position);
}

size_t CheckedPosition(const Value& key, size_t size) {
  if (const auto position = PositionOf(key, size)) return *position;
  throw ConversionError(Format("[{0}] is outside an array of {1}", key.ToText(), size));
}

Json FindNamed(const JsonArray& array, const std::string& name) {
  for (const Json& item : array.Items()) {
    if (item.IsObject() && item.Members().Get("name") == Json(name)) return item.Members().Get("value");
  }
  return {};
}

Json ReadItem(const Value& value, int depth);

// An array when all keys of the table are numbers, else an object with its members sorted by name. `depth`
// limits tables that contain themselves.
Json ReadTable(const ScriptTable& table, int depth) {
  std::map<std::string, Json> members;
  bool isArray = table->Length() > 0;
  table->ForEach([&](const Value& key, const Value& value) {
    isArray = isArray && key.IsNumber();
    members.emplace(key.ToText(), ReadItem(value, depth));
    return true;
  });
  if (!isArray) {
    Json object = Json::Object();
    for (auto& [name, value] : members) object.Members().Set(name, std::move(value));
    return object;
  }
  Json array = Json::Array();
  for (int64_t i = 1; i <= table->Length(); ++i) array.Elements().Add(ReadItem(table->Get(i), depth));
  return array;
}

Json ReadItem(const Value& value, int depth) {
  constexpr int kMostDepth = 64;
  if (depth == kMostDepth) throw ConversionError("The table is too deep for JSON");
  if (const auto* const table = value.Find<ScriptTable>()) return ReadTable(*table, depth + 1);
  return value.To<Json>();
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
      return Value::Of(json.ToDouble());
    case JsonKind::String:
      return Value::Of(json.String());
    case JsonKind::Array:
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
      if (static_cast<double>(whole) == number && IsExactInDouble(whole)) return whole;
      return number;
    }
    case Type::Scalar::Text:
      return value.ToText();
    case Type::Scalar::None:
      break;
  }
  if (value.Find<ScriptTable>()) return ReadItem(value, 0);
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
    array.At(CheckedPosition(key, array.Size())) = value;
  });
  type.StaticMethod("__tostring", &WriteJson);
}

void DescribeType(TypeBuilder<JsonObject>& type) {
  type.In("Engine");
  type.Method("__len", [](JsonObject& object) { return static_cast<int32_t>(object.Size()); });
  type.Method("__index", [](JsonObject& object, const std::string& key) { return object.Get(key); });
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
  type.Name("Engine.Function").StaticMethod("__add", &JoinCallables).StaticMethod("__sub", &RemoveCallable);
}

void RegisterScriptTypes() {
  AddTypes<ValueArray, JsonArray, JsonObject, ScriptTable, ScriptFunction>();
}

}  // namespace engine
