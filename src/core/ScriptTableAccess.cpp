/*
 * Reads typed values out of script tables and borrows table functions from the scripts. The
 * getters fetch a value by key and convert it. JSON, deep copy and dump go through `CallGlobal`,
 * whose result `AsText` or `AsTable` narrows to the expected type, so a missing host, function or
 * result ends as an empty value instead of an error.
 */
#include "core/ScriptTableAccess.h"

#include "core/ScriptHost.h"

namespace CommonExtern {
namespace {

Value CallGlobal(std::string_view name, const Value& argument) {
  core::ScriptHost* host = core::ScriptHost::current;
  if (!host) return {};
  // Passes a view of the single argument, without an array of its own. Results after the first are
  // dropped.
  std::vector<Value> results = host->CallFunction(name, {&argument, 1});
  return results.empty() ? Value() : std::move(results.front());
}

std::optional<std::string> AsText(const Value& value) {
  // No conversion here: a result that isn't held as text, such as a number, gives an empty
  // optional.
  const auto* text = value.Find<std::string>();
  return text ? std::optional(*text) : std::nullopt;
}

ScriptTable AsTable(const Value& value) {
  const auto* table = value.Find<ScriptTable>();
  return table ? *table : ScriptTable();
}

}  // namespace

std::string GetString(const ScriptTable& t, std::string_view key) {
  return t->Get(key).ToText();
}
int32_t GetInt(const ScriptTable& t, std::string_view key) {
  return t->Get(key).ToInt32();
}
int64_t GetLong(const ScriptTable& t, std::string_view key) {
  return t->Get(key).ToInt64();
}
LFloat GetLFloat(const ScriptTable& t, std::string_view key) {
  // The stored integer becomes the raw value as it is; it is not read as a whole number.
  return LFloat::FromRaw(GetLong(t, key));
}
float GetFloat(const ScriptTable& t, std::string_view key) {
  return t->Get(key).To<float>();
}
bool GetBoolean(const ScriptTable& t, std::string_view key) {
  return t->Get(key).ToBool();
}

LVector3 GetLVector3(const ScriptTable& t, std::string_view key) {
  const Value value = t->Get(key);
  // `As` demands exactly this type and would throw for a missing key, so that case is answered
  // first.
  return value.IsNone() ? LVector3::zero : value.As<LVector3>();
}
LQuaternion GetLQuaternion(const ScriptTable& t, std::string_view key) {
  const Value value = t->Get(key);
  return value.IsNone() ? LQuaternion::identity : value.As<LQuaternion>();
}

bool ContainsKey(const ScriptTable& t, std::string_view key) {
  return !t->Get(key).IsNone();
}

std::optional<std::string> ToJson(const ScriptTable& t) {
  return AsText(CallGlobal("jsonEncode", Value::Of(t)));
}
ScriptTable ToLuaTable(std::string_view s) {
  return AsTable(CallGlobal("jsonDecode", Value::Of(s)));
}
ScriptTable DeepCopy(const ScriptTable& t) {
  return AsTable(CallGlobal("deepcopy", Value::Of(t)));
}
std::optional<std::string> DumpToString(const ScriptTable& t) {
  return AsText(CallGlobal("valueToString", Value::Of(t)));
}

}  // namespace CommonExtern
