// Enumerations whose values are single bits combine with the usual operators once they opt in:
//
//   constexpr bool IsFlags(ChangeStatus) { return true; }
#pragma once

#include <type_traits>

namespace battle {

template <class E>
concept FlagSet = std::is_enum_v<E> && requires(E e) {
  IsFlags(e);
};

template <FlagSet E>
constexpr E operator|(E a, E b) {
  return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) |
                        static_cast<std::underlying_type_t<E>>(b));
}
template <FlagSet E>
constexpr E operator&(E a, E b) {
  return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) &
                        static_cast<std::underlying_type_t<E>>(b));
}
template <FlagSet E>
constexpr E operator~(E a) {
  return static_cast<E>(~static_cast<std::underlying_type_t<E>>(a));
}
template <FlagSet E>
constexpr E& operator|=(E& a, E b) {
  return a = a | b;
}
template <FlagSet E>
constexpr E& operator&=(E& a, E b) {
  return a = a & b;
}
// Whether any of `bits` is in `set`.
template <FlagSet E>
constexpr bool HasAny(E set, E bits) {
  return (set & bits) != E{};
}

}  // namespace battle
