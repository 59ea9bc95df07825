// Texts with numbered placeholders: Format("{0}: {1:F2}", name, value).
// Specifiers for numbers: D<n> pads an integer with zeros to n digits, F<n> rounds to n decimals, N<n> also
// groups thousands, 0.00 shows as many decimals as there are zeros after the point.
// A width as in {0,-40} pads with spaces. Booleans read True and False.
#pragma once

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
  std::string_view text;
};

// A placeholder without its argument throws FormatError. A text without arguments is passed through.
std::string FormatSpan(std::string_view format, std::span<const FormatArgument> arguments);
void AppendFormat(std::string& out, std::string_view format, std::span<const FormatArgument> arguments);

// Makes an argument of a value. Types not handled here need a function `std::string ToText(const T&)` in
// their namespace.
template <class T>
class FormatHolder {
 public:
  explicit FormatHolder(const T& value) {
    if constexpr (std::is_same_v<T, bool>) {
      argument_.text = value ? "True" : "False";
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
      argument_ = {FormatArgument::Kind::Integer, static_cast<int64_t>(value), 0, {}};
    } else if constexpr (std::is_same_v<T, float>) {
      argument_ = {FormatArgument::Kind::Single, 0, value, {}};
    } else if constexpr (std::is_floating_point_v<T>) {
      argument_ = {FormatArgument::Kind::Double, 0, value, {}};
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
      argument_.text = value;
    } else {
      own_ = ToText(value);
      argument_.text = own_;
    }
  }
  FormatHolder(const FormatHolder&) = delete;
  const FormatArgument& Get() const { return argument_; }

 private:
  std::string own_;
  FormatArgument argument_;
};

template <class... Args>
std::string Format(std::string_view format, const Args&... args) {
  if constexpr (sizeof...(Args) == 0) {
    return std::string(format);
  } else {
    return [&](const FormatHolder<Args>&... holders) {
      const FormatArgument list[] = {holders.Get()...};
      return FormatSpan(format, list);
    }(FormatHolder<Args>(args)...);
  }
}

}  // namespace engine
