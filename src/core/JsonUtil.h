// Registered records to readable JSON text and back. Fixed-point numbers travel as their raw integers.
#pragma once

#include "core/FixedPointFields.h"

namespace Lockstep::Util::JsonUtil {

void Read(void* object, const engine::Type& type, std::string_view txt);
std::string Write(const void* object, const engine::Type& type);

template <class T>
T ToObject(std::string_view txt) {
  // Unregistered it would read as empty.
  engine::Registry::Add<T>();
  T object;
  Read(&object, engine::TypeOf<T>(), txt);
  return object;
}
template <class T>
std::string ToJson(const T& obj) {
  return Write(&obj, engine::TypeOf<T>());
}
// Null gives "null".
template <class T>
std::string ToJson(const T* obj) {
  return obj ? ToJson(*obj) : "null";
}
// The same document, indented; an empty text stays as it is.
std::string ConvertJsonString(std::string_view str);

}  // namespace Lockstep::Util::JsonUtil
