/*
 * Looks up keys in JSON objects and converts the values found. The strict getters go through
 * `Find`, which warns about a missing key and supplies an empty value to convert; the loose ones
 * index the object directly.
 */
#include "core/JsonAccess.h"

#include "engine/base/Log.h"

namespace CommonExtern {
namespace {

const Json& Find(const Json& jo, std::string_view key) {
  // Static because the function returns a reference to it.
  static const Json kNone;
  if (const Json* value = jo.Members().Find(key)) return *value;
  engine::Log::Warning("Cannot find the key [{0}] in the json object [{1}]", key, jo.Write());
  return kNone;
}

}  // namespace

std::string GetString(const Json& jo, std::string_view key) {
  return Find(jo, key).ToText();
}
int32_t GetInt(const Json& jo, std::string_view key) {
  return Find(jo, key).ToInt32();
}
int32_t GetIntLoosely(const Json& jo, std::string_view key) {
  return jo[key].ToInt32();
}
float GetFloat(const Json& jo, std::string_view key) {
  return Find(jo, key).ToFloat();
}
float GetFloatLoosely(const Json& jo, std::string_view key) {
  return jo[key].ToFloat();
}
bool GetBoolean(const Json& jo, std::string_view key) {
  return Find(jo, key).ToBool();
}

void SetValue(const Json& jo, std::string_view key, Json value) {
  // Called only for its warning; a missing key leaves the object unchanged.
  Find(jo, key);
  if (jo.Members().Contains(key)) jo.Members().Set(key, std::move(value));
}

}  // namespace CommonExtern
