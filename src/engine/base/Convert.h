// The program's one set of conversions between numbers and texts.
// They never depend on the device's language, and an impossible conversion throws ConversionError.
#pragma once

#include <charconv>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

class ConversionError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// Float to integer, toward zero. NaN gives 0 and values out of range give the nearest end, so that every
// processor agrees; a plain cast would be undefined there.
template <class Int, class Float>
constexpr Int TruncateTo(Float value) {
  static_assert(std::is_integral_v<Int> && std::is_floating_point_v<Float>);
  // The limits as floats: the lower one is exact, the upper one rounds up to a power of two.
  constexpr Float low = static_cast<Float>(std::numeric_limits<Int>::min());
  constexpr Float high = static_cast<Float>(std::numeric_limits<Int>::max() / 2 + 1) * Float{2};
  if (value != value) return 0;
  if (value <= low) return std::numeric_limits<Int>::min();
  if (value >= high) return std::numeric_limits<Int>::max();
  return static_cast<Int>(value);
}

// Whether a double can hold every integer from 0 to `whole` exactly.
constexpr bool IsExactInDouble(int64_t whole) {
  return whole >= -(int64_t{1} << 53) && whole <= int64_t{1} << 53;
}

// Nearest whole number, halves to the even neighbour, whatever the processor's rounding mode.
double RoundHalfEven(double value);

// Nearest integer, halves to even; a value out of range throws.
int32_t RoundToInt32(double value);
int64_t RoundToInt64(double value);

// `text` without these `characters` at both ends; by default without white space.
std::string_view Trim(std::string_view text, std::string_view characters = " \t\r\n\v\f");
// `text` without white space around the number and without a plus sign before it.
std::string_view TrimNumber(std::string_view text);

// Reads a number at the start of a text, exactly like std::from_chars: it doesn't change `value` where no
// number stands or `value` can't hold it. The phones' standard library lacks std::from_chars for floats.
std::from_chars_result FromChars(const char* first, const char* last, float& value);
std::from_chars_result FromChars(const char* first, const char* last, double& value);
template <class Int>
requires std::is_integral_v<Int> std::from_chars_result FromChars(const char* first, const char* last,
                                                                  Int& value) {
  return std::from_chars(first, last, value);
}

// Decimal texts; white space around the number is allowed, anything else throws.
int32_t ParseInt32(std::string_view text);
int64_t ParseInt64(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
// "True" or "False" in any letter case.
bool ParseBool(std::string_view text);

// Shortest text that reads back as the same number: 1, 0.1, 1E+20.
std::string ToText(double value);
std::string ToText(float value);
std::string ToText(int64_t value);
std::string ToText(bool value);

}  // namespace engine
