// Integer arithmetic that is defined for every input: sums and products wrap in two's complement,
// quotients truncate toward zero and a zero divisor gives zero.
#pragma once

#include <concepts>
#include <cstdint>
#include <type_traits>

namespace Lockstep::Math::Wrap {

template <std::signed_integral T>
constexpr T Add(T a, T b) {
  using U = std::make_unsigned_t<T>;
  return static_cast<T>(static_cast<U>(a) + static_cast<U>(b));
}
template <std::signed_integral T>
constexpr T Subtract(T a, T b) {
  using U = std::make_unsigned_t<T>;
  return static_cast<T>(static_cast<U>(a) - static_cast<U>(b));
}
template <std::signed_integral T>
constexpr T Multiply(T a, T b) {
  using U = std::make_unsigned_t<T>;
  return static_cast<T>(static_cast<U>(a) * static_cast<U>(b));
}
// The smallest value of the type is returned unchanged.
template <std::signed_integral T>
constexpr T Negate(T a) {
  return Subtract(T{0}, a);
}
template <std::signed_integral T>
constexpr T Abs(T a) {
  return a < 0 ? Negate(a) : a;
}

// Some processors raise an exception for a zero divisor, and for the smallest value divided by -1.
template <std::signed_integral T>
constexpr T Divide(T a, T b) {
  if (b == 0) return 0;
  if (b == -1) return Negate(a);
  return a / b;
}

}  // namespace Lockstep::Math::Wrap
