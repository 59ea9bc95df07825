// Converts registered records to readable JSON text and back. Fixed-point numbers are written as raw
// integers.
#pragma once

#include "core/FixedPointFields.h"

namespace Lockstep::Util::JsonUtil {

void Read(void* object, const engine::Type& type, std::string_view txt);
std::string Write(const void* object, const engine::Type& type);

template <class T>
T ToObject(std::string_view txt) {
  // The fields of an unregistered type would stay empty.
  engine::Registry::Add<T>();
  T object;
  Read(&object, engine::TypeOf<T>(), txt);
  return object;
}
template <class T>
std::string ToJson(const T& obj) {
  return Write(&obj, engine::TypeOf<T>());
}
// Returns "null" for null.
template <class T>
std::string ToJson(const T* obj) {
  return obj ? ToJson(*obj) : "null";
}
// Indents a JSON document; an empty text remains empty.
std::string ConvertJsonString(std::string_view str);

}  // namespace Lockstep::Util::JsonUtil
