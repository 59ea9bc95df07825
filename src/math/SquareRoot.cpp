/*
 * Computes at compile time the first guesses that SquareRoot refines.
 */
#include "math/SquareRoot.h"

namespace Lockstep::Math {

constexpr std::array<uint16_t, 384> kInverseRoots = [] {
  std::array<uint16_t, 384> roots{};
  for (uint64_t i = 0; i < roots.size(); ++i) {
    // The middle of step i is x = (2i + 257) / 1024, so 2^15 / sqrt(x) equals the root of 2^40 /
    // (2i + 257).
    roots[i] = static_cast<uint16_t>(SquareRootByDigits((uint64_t{1} << 40) / (2 * i + 257)));
  }
  return roots;
}();

}  // namespace Lockstep::Math
