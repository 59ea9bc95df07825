/*
 * Fills the prime table at compile time with a sieve, storing each number that no smaller prime
 * has marked as composite.
 */
#include "math/LookupTables.h"

namespace Lockstep::Math {

constexpr std::array<int32_t, PrimerLUT::COUNT> PrimerLUT::primers = [] {
  std::array<int32_t, COUNT> primes{};
  std::array<bool, 10000> composite{};
  int32_t count = 0;
  for (int32_t n = 2; n < 10000; ++n) {
    if (composite[n]) continue;
    primes[count++] = n;
    // Smaller multiples of n have a smaller prime factor and are already marked.
    for (int32_t multiple = n * n; multiple < 10000; multiple += n) composite[multiple] = true;
  }
  return primes;
}();

}  // namespace Lockstep::Math
