// Typed access to JSON objects and arrays.
#pragma once

#include <vector>

#include "engine/base/Json.h"

namespace CommonExtern {

using engine::Json;

// A missing key logs a warning and returns 0 or an empty text; the Loosely functions don't log.
std::string GetString(const Json& jo, std::string_view key);
int32_t GetInt(const Json& jo, std::string_view key);
int32_t GetIntLoosely(const Json& jo, std::string_view key);
float GetFloat(const Json& jo, std::string_view key);
float GetFloatLoosely(const Json& jo, std::string_view key);

// ---- Nothing in the program calls these.
bool GetBoolean(const Json& jo, std::string_view key);
// These replace existing values only; they never add a key.
void SetValue(const Json& jo, std::string_view key, Json value);
inline void SetString(const Json& jo, std::string_view key, std::string_view value) {
  SetValue(jo, key, value);
}
inline void SetInt(const Json& jo, std::string_view key, int32_t value) {
  SetValue(jo, key, value);
}
inline void SetFloat(const Json& jo, std::string_view key, float value) {
  SetValue(jo, key, value);
}
template <class Converter>
auto ToList(const Json& arr, Converter&& converter) {
  std::vector<std::decay_t<decltype(converter(arr))>> list;
  list.reserve(arr.Elements().Size());
  for (const Json& element : arr.Elements()) list.push_back(converter(element));
  return list;
}
template <class T, class Converter>
Json ToJsonArray(const std::vector<T>& list, Converter&& converter) {
  Json array = Json::Array();
  for (const T& element : list) array.Elements().Add(converter(element));
  return array;
}

}  // namespace CommonExtern
