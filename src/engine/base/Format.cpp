/*
 * Expands numbered placeholders in a single pass over the format. AppendFormat copies plain text
 * and doubled braces itself and hands what stands between a pair of braces to AppendPlaceholder,
 * which splits it into index, width and specifier. WithSpecifier then spells the argument, and the
 * padding goes around the finished text. Text is appended as it is found, so after a FormatError
 * `out` keeps what came before the bad placeholder.
 */
#include "engine/base/Format.h"

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

// Works from the point to the left, so that an inserted comma doesn't shift the places still to
// come: -1234567.50 becomes -1234,567.50, then -1,234,567.50. The sign is not counted as a digit.
void Group(std::string& number) {
  const size_t start = number.starts_with('-') ? 1 : 0;
  size_t end = std::min(number.find('.'), number.size());
  while (end > start + 3) number.insert(end -= 3, ",");
}

std::string Decimals(double value, int count) {
  char buffer[400];
  // std::to_chars ignores the locale, so the point is the '.' that Group searches for.
  const auto result = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, count);
  return {buffer, result.ptr};
}

std::string Plain(const FormatArgument& argument) {
  switch (argument.kind) {
    case FormatArgument::Kind::Integer:
      return ToText(argument.integer);
    case FormatArgument::Kind::Single:
      // `real` was widened from a float, so the cast back restores it exactly.
      return ToText(static_cast<float>(argument.real));
    case FormatArgument::Kind::Double:
      return ToText(argument.real);
    default:
      return std::string(argument.text);
  }
}

int Digits(std::string_view text, int fallback) {
  int count = fallback;
  // On text that is no number, or one too large, from_chars leaves `count` at the fallback.
  if (!text.empty()) std::from_chars(text.data(), text.data() + text.size(), count);
  return std::clamp(count, 0, 50);
}

std::string WithSpecifier(const FormatArgument& argument, std::string_view specifier) {
  if (specifier.empty() || argument.kind == FormatArgument::Kind::Text) return Plain(argument);
  const bool whole = argument.kind == FormatArgument::Kind::Integer;
  const double value = whole ? static_cast<double>(argument.integer) : argument.real;
  const char kind = specifier.front();
  if (kind == '0') {
    const size_t point = specifier.find('.');
    // For 0.00 the point is at 1 and the size is 4, which gives 4 - 1 - 1 = 2 decimals.
    return Decimals(value, point == specifier.npos ? 0 : static_cast<int>(specifier.size() - point - 1));
  }
  if ((kind == 'D' || kind == 'd') && whole) {
    // Starts from the integer's own text, as `value` can't hold every integer beyond 2^53. The
    // sign comes on top of the width: -7 with D3 has width 4, so two zeros go in after the sign,
    // giving -007.
    std::string text = ToText(argument.integer);
    const size_t sign = text.starts_with('-') ? 1 : 0;
    const size_t width = sign + static_cast<size_t>(Digits(specifier.substr(1), 0));
    if (text.size() < width) text.insert(sign, width - text.size(), '0');
    return text;
  }
  if (kind == 'F' || kind == 'f') return Decimals(value, Digits(specifier.substr(1), 2));
  if (kind == 'N' || kind == 'n') {
    std::string text = Decimals(value, Digits(specifier.substr(1), 2));
    Group(text);
    return text;
  }
  throw FormatError("unknown number format \"" + std::string(specifier) + "\"");
}

void AppendPlaceholder(std::string& out, std::string_view body, std::span<const FormatArgument> arguments) {
  size_t index = 0;
  const char* const end = body.data() + body.size();
  auto [next, error] = std::from_chars(body.data(), end, index);
  if (error != std::errc{}) throw FormatError("malformed placeholder {" + std::string(body) + "}");
  if (index >= arguments.size()) throw FormatError("no argument for placeholder {" + std::string(body) + "}");
  int width = 0;
  if (next != end && *next == ',') next = std::from_chars(next + 1, end, width).ptr;
  if (next != end && *next != ':') throw FormatError("malformed placeholder {" + std::string(body) + "}");
  const std::string_view specifier = next == end ? std::string_view{} : std::string_view(next + 1, end);
  const std::string text = WithSpecifier(arguments[index], specifier);
  // Clamp first, since std::abs of the smallest int overflows.
  const auto count = static_cast<size_t>(std::abs(std::clamp(width, -1000, 1000)));
  const size_t padding = count > text.size() ? count - text.size() : 0;
  if (width > 0) out.append(padding, ' ');
  out += text;
  if (width < 0) out.append(padding, ' ');
}

}  // namespace

void AppendFormat(std::string& out, std::string_view format, std::span<const FormatArgument> arguments) {
  size_t at = 0;
  while (at < format.size()) {
    const size_t brace = std::min(format.find_first_of("{}", at), format.size());
    out += format.substr(at, brace - at);
    if (brace == format.size()) return;
    // Must come before the search for a placeholder: {{0}} yields {0} as plain text.
    if (brace + 1 < format.size() && format[brace + 1] == format[brace]) {
      out += format[brace];
      at = brace + 2;
      continue;
    }
    const size_t close = format.find('}', brace);
    // A lone closing brace finds itself as `close`, so it needs its own check.
    if (format[brace] == '}' || close == format.npos)
      throw FormatError("unpaired brace in \"" + std::string(format) + "\"");
    AppendPlaceholder(out, format.substr(brace + 1, close - brace - 1), arguments);
    at = close + 1;
  }
}

std::string FormatSpan(std::string_view format, std::span<const FormatArgument> arguments) {
  std::string out;
  AppendFormat(out, format, arguments);
  return out;
}

}  // namespace engine
