// Exact integer square root in a fixed number of steps, without division or floating point.
#pragma once

#include <array>
#include <bit>
#include <cstdint>

namespace Lockstep::Math {

// Calculates one bit a step. Slow; used to fill the table below and to check the fast function.
constexpr uint32_t SquareRootByDigits(uint64_t a) {
  uint64_t root = 0;
  uint64_t rest = 0;
  for (int step = 0; step < 32; ++step) {
    rest = rest << 2 | a >> 62;
    a <<= 2;
    root <<= 1;
    if (rest > 2 * root) {
      rest -= 2 * root + 1;
      ++root;
    }
  }
  return static_cast<uint32_t>(root);
}

// 2^15 / sqrt(x) at the middle of 384 equal steps of x from 1/4 to 1.
extern const std::array<uint16_t, 384> kInverseRoots;

inline uint32_t SquareRoot(uint64_t a) {
  if (a == 0) return 0;
  // Scaled by a power of four, so that x = scaled / 2^64 is between 1/4 and 1.
  const int shift = std::countl_zero(a) & ~1;
  const uint64_t scaled = a << shift;
  const uint64_t x = scaled >> 32;

  // One Newton step for 1/sqrt(x): accurate to 17 bits, with 31 fractional bits.
  const uint64_t guess = kInverseRoots[(scaled >> 55) - 128];
  const uint64_t inverse = (guess * (((uint64_t{3} << 62) - x * guess * guess) >> 32)) >> 15;

  // One Newton step for the root. The bias of -2^45 makes it exact or one too small, which is then corrected.
  uint64_t root = (x * inverse) >> 31;
  const int64_t error = static_cast<int64_t>(scaled - root * root) >> 17;
  root += static_cast<uint64_t>((error * static_cast<int64_t>(inverse) - (int64_t{1} << 45)) >> 47);
  root += scaled - root * root > 2 * root ? 1 : 0;
  return static_cast<uint32_t>(root >> (shift / 2));
}

}  // namespace Lockstep::Math
