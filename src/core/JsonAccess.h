// Typed access to JSON objects, small list operations and the flattening and turning of directions.
#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/Value.h"
#include "engine/base/Format.h"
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

// By the elements' order, by their equality.
template <class T>
bool Contains(std::span<const T> array, const std::type_identity_t<T>& e) {
  return std::ranges::any_of(array, [&](const T& element) { return (element <=> e) == 0; });
}
template <class T>
bool ContainsElement(std::span<const T> array, const std::type_identity_t<T>& e) {
  return std::ranges::find(array, e) != array.end();
}
// The same object; two handles without a living one are equal.
template <class T>
bool ContainsObject(std::span<const engine::Ref<T>> array, const engine::Ref<T>& e) {
  return std::ranges::find(array, e) != array.end();
}
// Appends everything, converted; an element of another kind throws.
template <class T>
void GetElements(std::span<const engine::Value> src, std::vector<T>& dest) {
  for (const engine::Value& element : src) dest.push_back(element.IsNone() ? T() : T(element.As<T>()));
}
template <class T, class Range>
void Refill(std::vector<T>& list, const Range& range) {
  list.assign(std::begin(range), std::end(range));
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

inline bool IsNotEmpty(std::string_view s) {
  return !s.empty();
}
// Bytes of UTF-8 text; a range outside of them throws.
std::string GetSubString(std::span<const uint8_t> bytes, int32_t start, int32_t length);
inline bool IsNumeric(const engine::Value& value) {
  return value.IsNumber();
}
template <class T>
void sbLog(std::string& sb, std::string_view format, const T& a) {
  sb += engine::Format(format, a);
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
