// How the code itself spells members, types and enumerators, so that descriptions needn't repeat it. Both
// compilers tell it in the name of a function that has them as template arguments.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace engine {
namespace detail {

// What stands behind `parameter` in a function's spelled name.
constexpr std::string_view ArgumentIn(std::string_view function, std::string_view parameter) {
  function.remove_prefix(function.find(parameter) + parameter.size());
  return function.substr(0, function.find_first_of(";]"));
}

constexpr std::string_view LastName(std::string_view text) {
  return text.substr(text.rfind(':') + 1);
}

// "speed" for &Door::speed and for &Door::speed_.
template <auto kMember>
constexpr std::string_view MemberName() {
  std::string_view text = LastName(ArgumentIn(__PRETTY_FUNCTION__, "kMember = "));
  if (text.ends_with(')')) text.remove_suffix(1);
  if (text.ends_with('_')) text.remove_suffix(1);
  return text;
}

// "Red" for Color::Red, and nothing for a number without a name, which reads as "(Color)7".
template <auto kValue>
constexpr std::string_view EnumeratorName() {
  const std::string_view text = LastName(ArgumentIn(__PRETTY_FUNCTION__, "kValue = "));
  return text.find(')') == text.npos ? text : std::string_view();
}

template <class T>
constexpr std::string_view SpelledType() {
  return ArgumentIn(__PRETTY_FUNCTION__, "T = ");
}

// "Lockstep.Collision.Triangle". Namespaces in small letters are the program's own affair: nobody outside
// knows them.
std::string OutsideName(std::string_view spelledType);

// Calls `add` with each enumerator and its name: those from -1 to 127, and flags.
template <class T, class Add>
void ForEachEnumerator(const Add& add) {
  const auto one = [&]<int64_t kNumber>(std::integral_constant<int64_t, kNumber>) {
    using Number = std::underlying_type_t<T>;
    if constexpr (std::in_range<Number>(kNumber)) {
      constexpr auto kName = EnumeratorName<static_cast<T>(kNumber)>();
      if constexpr (!kName.empty()) add(kName, static_cast<T>(kNumber));
    }
  };
  [&]<int64_t... kNumbers>(std::integer_sequence<int64_t, kNumbers...>) {
    (one(std::integral_constant<int64_t, kNumbers - 1>()), ...);
  }
  (std::make_integer_sequence<int64_t, 129>());
  [&]<int64_t... kBits>(std::integer_sequence<int64_t, kBits...>) {
    (one(std::integral_constant<int64_t, (int64_t{128} << kBits)>()), ...);
  }
  (std::make_integer_sequence<int64_t, 24>());
}

}  // namespace detail

// "Prepare" for UpdateState::Prepare.
template <class T>
requires std::is_enum_v<T> std::string NameOf(T value) {
  std::string found;
  detail::ForEachEnumerator<T>([&](std::string_view name, T one) {
    if (one == value) found = name;
  });
  return found;
}

}  // namespace engine
