// Helper functions for texts.
#pragma once

#include <span>

#include "engine/Value.h"
#include "engine/base/Format.h"

namespace CommonExtern {

inline bool IsNotEmpty(std::string_view s) {
  return !s.empty();
}
// Part of a UTF-8 text, in bytes. Throws for a range outside the text.
std::string GetSubString(std::span<const uint8_t> bytes, int32_t start, int32_t length);
inline bool IsNumeric(const engine::Value& value) {
  return value.IsNumber();
}
template <class T>
void sbLog(std::string& sb, std::string_view format, const T& a) {
  sb += engine::Format(format, a);
}

// Changes only the first letter, and only if it is ASCII.
std::string FirstCharToUpper(std::string str);

}  // namespace CommonExtern
