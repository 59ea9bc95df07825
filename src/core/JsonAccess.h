// Typed access to JSON objects, small list operations and the flattening and turning of directions.
#pragma once

#include <vector>

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/base/Json.h"
#include "math/LQuaternion.h"
#include "math/LVector3.h"

namespace CommonExtern {

using engine::Json;

// A missing key gives the empty value and a warning; the Loosely forms are silent.
std::string GetString(const Json& jo, std::string_view key);
int32_t GetInt(const Json& jo, std::string_view key);
int32_t GetIntLoosely(const Json& jo, std::string_view key);
float GetFloat(const Json& jo, std::string_view key);
float GetFloatLoosely(const Json& jo, std::string_view key);
bool GetBoolean(const Json& jo, std::string_view key);
// Replace a value that is there; they never add a key.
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

// Moves the `bubbleCount` smallest elements to the front, in order. The exact sequence of comparisons counts:
// some of them draw from the simulation's generator.
template <class T, class Comparison>
void BubbleSort(std::vector<T>& list, Comparison&& comparison, int32_t bubbleCount = 0) {
  const auto count = static_cast<int32_t>(list.size());
  if (bubbleCount <= 0 || bubbleCount >= count) bubbleCount = count - 1;
  for (int32_t i = 0; i < bubbleCount; ++i) {
    for (int32_t j = i + 1; j < count; ++j) {
      T& first = list[static_cast<size_t>(i)];
      T& second = list[static_cast<size_t>(j)];
      if (comparison(first, second) > 0) std::swap(first, second);
    }
  }
}

// With the engine's generator: every client gets another order.
template <class T>
void Shuffle(std::vector<T>& list) {
  const auto count = static_cast<int32_t>(list.size());
  for (int32_t i = 0; i < count; ++i) {
    const int32_t j = engine::Service<engine::Random>().Between(0, count - 1);
    if (j != i) std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(j)]);
  }
}

// Only the first letter, and only an ASCII one, changes.
std::string FirstCharToUpper(std::string str);

using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

LVector3 ClearY(const LVector3& vec);
engine::Vector3 ClearY(engine::Vector3 vec);
// Forward when nothing is left.
LVector3 ClearYAndNormalize(const LVector3& vec);
engine::Vector3 ClearYAndNormalize(engine::Vector3 vec);
// Turned about the world's up axis, in degrees.
LVector3 RotateByUp(const LVector3& vec, LFloat angle);
engine::Vector3 RotateByUp(engine::Vector3 vec, float angle);

}  // namespace CommonExtern
