// Names of members, types and enumerators as the code spells them, so that descriptions needn't repeat them.
// They are cut out of __PRETTY_FUNCTION__, which both compilers fill with the template arguments.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

struct EnumName {
  std::string name;
  int64_t value;
};

namespace detail {

// The template argument that follows `parameter` in a function's spelled name.
constexpr std::string_view ArgumentIn(std::string_view function, std::string_view parameter) {
  function.remove_prefix(function.find(parameter) + parameter.size());
  return function.substr(0, function.find_first_of(";]"));
}

constexpr std::string_view LastName(std::string_view text) {
  return text.substr(text.rfind(':') + 1);
}

std::string_view ReadMemberName(std::string_view spelledMember);

// The member's name without a last "_": "speed" for &Door::speed and for &Door::speed_. Parsed at run time,
// as that compiles faster.
template <auto kMember>
std::string_view MemberName() {
  return ReadMemberName(__PRETTY_FUNCTION__);
}

template <class T>
constexpr std::string_view SpelledType() {
  return ArgumentIn(__PRETTY_FUNCTION__, "T = ");
}

// The type's name for scripts and content, such as "Lockstep.Collision.Triangle". Lower-case namespaces are
// left out.
std::string OutsideName(std::string_view spelledType);

// Values whose enumerators can be looked up by name: -1 to 127, and higher powers of two for flags.
inline constexpr auto kNumbers = [] {
  std::array<int64_t, 153> numbers{};
  for (size_t i = 0; i < numbers.size(); ++i) {
    numbers[i] = i <= 128 ? static_cast<int64_t>(i) - 1 : int64_t{128} << (i - 129);
  }
  return numbers;
}();

// Returns a text that contains the names of all `kValues`; ReadEnumerators parses it at run time. One
// function for all values compiles faster than one for each.
template <auto... kValues>
const char* SpelledValues() {
  return __PRETTY_FUNCTION__;
}

std::vector<EnumName> ReadEnumerators(std::string_view spelledValues, bool (*fits)(int64_t));

}  // namespace detail

// Number and name of each enumerator of T, as "Prepare" for UpdateState::Prepare.
template <class T>
requires std::is_enum_v<T>
const std::vector<EnumName>& EnumeratorsOf() {
  static const auto all = []<size_t... kIndex>(std::index_sequence<kIndex...>) {
    return detail::ReadEnumerators(
        detail::SpelledValues<static_cast<T>(detail::kNumbers[kIndex])...>(),
        [](int64_t number) { return std::in_range<std::underlying_type_t<T>>(number); });
  }
  (std::make_index_sequence<detail::kNumbers.size()>());
  return all;
}

// The enumerator's name; empty for a number without a name.
template <class T>
requires std::is_enum_v<T> std::string NameOf(T value) {
  for (const EnumName& one : EnumeratorsOf<T>()) {
    if (one.value == static_cast<int64_t>(value)) return one.name;
  }
  return {};
}

template <class T>
std::optional<T> ValueOf(std::string_view name) {
  for (const EnumName& one : EnumeratorsOf<T>()) {
    if (one.name == name) return static_cast<T>(one.value);
  }
  return std::nullopt;
}

}  // namespace engine
