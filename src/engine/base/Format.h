// Texts with numbered placeholders: Format("{0}: {1:F2}", name, value).
// Specifiers for numbers: D<n> pads an integer with zeros to n digits, F<n> rounds to n decimals, N<n> also
// groups thousands, 0.00 shows as many decimals as there are zeros after the point.
// A width as in {0,-40} pads with spaces. Booleans read True and False.
#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/Convert.h"

namespace engine {

class FormatError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One argument: a number keeps its kind so that specifiers can work on it, anything else is text.
struct FormatArgument {
  enum class Kind { Integer, Double, Single, Text };
  Kind kind = Kind::Text;
  int64_t integer = 0;
  double real = 0;
  std::string_view text = {};
};

// A placeholder without its argument throws FormatError. A text without arguments is passed through.
std::string FormatSpan(std::string_view format, std::span<const FormatArgument> arguments);
void AppendFormat(std::string& out, std::string_view format, std::span<const FormatArgument> arguments);

// The argument may refer to `value`, which must outlive it.
template <class T>
FormatArgument ArgumentOf(const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    return {.text = value ? "True" : "False"};
  } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
    return {.kind = FormatArgument::Kind::Integer, .integer = static_cast<int64_t>(value)};
  } else if constexpr (std::is_same_v<T, float>) {
    return {.kind = FormatArgument::Kind::Single, .real = value};
  } else if constexpr (std::is_floating_point_v<T>) {
    return {.kind = FormatArgument::Kind::Double, .real = value};
  } else {
    return {.text = value};
  }
}

// Returns `value` itself if `ArgumentOf` takes it, else its text. Other types than numbers, enums and texts
// need a function `std::string ToText(const T&)` in their namespace.
template <class T>
decltype(auto) SpellArgument(const T& value) {
  if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> ||
                std::is_convertible_v<const T&, std::string_view>) {
    return value;
  } else {
    return ToText(value);
  }
}

template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  if constexpr (sizeof...(Args) == 0) {
    return std::string(format);
  } else {
    return FormatSpan(format, std::array{ArgumentOf(SpellArgument(args))...});
  }
}

}  // namespace engine
