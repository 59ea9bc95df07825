// Small things to do with texts.
#pragma once

#include <span>

#include "engine/Value.h"
#include "engine/base/Format.h"

namespace CommonExtern {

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

}  // namespace CommonExtern
