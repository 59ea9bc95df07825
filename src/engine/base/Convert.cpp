/*
 * Parsing takes one path: Parse trims the text, reads it through the matching FromChars overload
 * and accepts it only if nothing is left over. FromChars reports failure as an error code, while
 * Parse, RoundTo and ParseBool throw. Floating-point values pass RoundHalfEven before their
 * integer range is checked. Nothing here keeps state between calls.
 */
#include "engine/base/Convert.h"

#include <fast_float/fast_float.h>
#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

[[noreturn]] void Malformed(std::string_view text, const char* kind) {
  throw ConversionError("\"" + std::string(text) + "\" is not " + kind);
}

// The library gives infinity or 0 for a number out of range, without an error.
template <class Float>
std::from_chars_result ReadFloat(const char* first, const char* last, Float& value) {
  // A separate variable leaves `value` as it was when an error is returned.
  Float number = 0;
  const auto [end, error] = fast_float::from_chars(first, last, number);
  if (error != std::errc{}) return {end, error};
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  const char* const exponent = std::find_if(first, end, [](char c) { return c == 'e' || c == 'E'; });
  // A zero is genuine if no digit before the exponent is above 0: "0e5" passes, while "1e-999"
  // also reads as 0 but is out of range.
  const bool tooSmall =
      number == 0 && std::any_of(first, exponent, [](char c) { return c >= '1' && c <= '9'; });
  // The word "inf" has no digits and stays a valid infinity; "1e999" has some and is out of range.
  const bool tooLarge = std::isinf(number) && std::any_of(first, end, isDigit);
  if (tooSmall || tooLarge) return {end, std::errc::result_out_of_range};
  value = number;
  return {end, std::errc{}};
}

template <class Number>
Number Parse(std::string_view text, const char* kind) {
  const std::string_view digits = TrimNumber(text);
  Number number{};
  const auto [end, error] = FromChars(digits.data(), digits.data() + digits.size(), number);
  if (error != std::errc{} || end != digits.data() + digits.size()) Malformed(text, kind);
  return number;
}

template <class Int>
Int RoundTo(double value, const char* kind) {
  const double rounded = RoundHalfEven(value);
  // -low is 2^31 or 2^63, the first value too large, and exact in a double, which the largest
  // int64 isn't. The negated test also refuses NaN. For 32 bits 2147483647.4 passes, but
  // 2147483647.5 rounds to 2147483648 and throws.
  constexpr double low = static_cast<double>(std::numeric_limits<Int>::min());
  if (!(rounded >= low && rounded < -low))
    throw ConversionError(ToText(value) + " is outside the range of " + kind);
  return static_cast<Int>(rounded);
}

// The fewest digits that read back as the same number: as plain decimals for exponents from -5 to 14, else as
// 1.5E+20.
template <class Float>
std::string ShortestText(Float value) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  // Negative zero ends here too and loses its sign.
  if (value == 0) return "0";
  std::array<char, 64> buffer;
  auto result =
      std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::scientific);
  std::string_view text(buffer.data(), result.ptr);
  const size_t mark = text.find('e');
  int exponent = 0;
  // from_chars reads a minus sign but no plus, so a plus is skipped.
  const char* digits = text.data() + mark + (text[mark + 1] == '+' ? 2 : 1);
  std::from_chars(digits, result.ptr, exponent);
  if (exponent >= -5 && exponent <= 14) {
    std::array<char, 64> plain;
    result = std::to_chars(plain.data(), plain.data() + plain.size(), value, std::chars_format::fixed);
    return {plain.data(), result.ptr};
  }
  std::string out(text.substr(0, mark));
  out += exponent < 0 ? "E-" : "E+";
  const std::string power = std::to_string(std::abs(exponent));
  // Powers have at least two digits: 1e-7 becomes 1E-07.
  if (power.size() < 2) out += '0';
  return out + power;
}

}  // namespace

std::from_chars_result FromChars(const char* first, const char* last, float& value) {
  return ReadFloat(first, last, value);
}
std::from_chars_result FromChars(const char* first, const char* last, double& value) {
  return ReadFloat(first, last, value);
}

std::string_view Trim(std::string_view text, std::string_view characters) {
  const size_t first = text.find_first_not_of(characters);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

std::string_view TrimNumber(std::string_view text) {
  text = Trim(text);
  // "+-5" keeps its plus and so fails to parse; otherwise it would read as -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return text;
}

double RoundHalfEven(double value) {
  const double floor = std::floor(value);
  const double rest = value - floor;
  if (rest < 0.5) return floor;
  if (rest > 0.5) return floor + 1;
  // Exactly half: 2.5 gives 2 and 3.5 gives 4, while -2.5 has the odd floor -3 and gives -2. NaN
  // and infinities also get here and come out unchanged.
  return std::fmod(floor, 2) == 0 ? floor : floor + 1;
}

int32_t RoundToInt32(double value) {
  return RoundTo<int32_t>(value, "a 32-bit integer");
}
int64_t RoundToInt64(double value) {
  return RoundTo<int64_t>(value, "a 64-bit integer");
}

int32_t ParseInt32(std::string_view text) {
  return Parse<int32_t>(text, "a 32-bit integer");
}
int64_t ParseInt64(std::string_view text) {
  return Parse<int64_t>(text, "a 64-bit integer");
}
float ParseFloat(std::string_view text) {
  return Parse<float>(text, "a number");
}
double ParseDouble(std::string_view text) {
  return Parse<double>(text, "a number");
}

bool ParseBool(std::string_view text) {
  const auto is = [trimmed = Trim(text)](std::string_view word) {
    if (trimmed.size() != word.size()) return false;
    for (size_t i = 0; i < word.size(); ++i) {
      // Bit 0x20 turns an upper-case ASCII letter into its lower-case form, so `word` must be in
      // lower case.
      if ((trimmed[i] | 0x20) != word[i]) return false;
    }
    return true;
  };
  if (is("true")) return true;
  if (is("false")) return false;
  Malformed(text, "a truth value");
}

std::string ToText(double value) {
  return ShortestText(value);
}
// Needs its own overload: widened to double, 0.1f would print as 0.10000000149011612.
std::string ToText(float value) {
  return ShortestText(value);
}
std::string ToText(int64_t value) {
  return std::to_string(value);
}
std::string ToText(bool value) {
  return value ? "True" : "False";
}

}  // namespace engine
