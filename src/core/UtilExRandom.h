// The simulation's only random generator. All clients must draw the same numbers in the same order: a single
// draw more or less on one client makes its battle differ. Main thread only.
#pragma once

#include <string>
#include <type_traits>

#include "math/LFloat.h"

namespace UtilEx {

using Lockstep::Math::LFloat;

// Settings for tracing draws; the lockstep manager derives from this.
class RandomTracer {
 public:
  // Writes the state of every simulated object to a file after each tick.
  bool dumpObjs = false;
  // With `dumpObjs`: also writes the call stack of every random draw, to a second file.
  bool dumpRndDetails = false;
  // Completes and closes the files of a battle that has ended.
  virtual void CloseLogFile() = 0;

 protected:
  ~RandomTracer() = default;
};
// Null without a lockstep manager; draws are not traced then.
inline RandomTracer* randomTracer = nullptr;

// State of the generator; 1 at the start of a battle.
inline uint64_t intSeed = 1;
// Number of draws since the start.
inline int32_t rndCalls = 0;
// Resets the generator. Every client calls this when a battle begins, as they draw different numbers while
// loading.
inline void ResetSeed() {
  intSeed = 1;
  rndCalls = 0;
}
// Call stacks of random draws (see `dumpRndDetails`) that the lockstep manager hasn't written to a file yet.
inline std::string _sb;

// Divisor that converts a 15-bit number to a fraction.
inline constexpr LFloat sNum{32767};
// Range of the number drawn for ratios: 0 to 10000 inclusive.
inline constexpr int32_t kRatioMax = 10000;

// From min to max inclusive. Always draws one number.
int32_t RandomRange(int32_t min, int32_t max);
int32_t RandomRangeInt(int32_t min, int32_t max);
// From min to max inclusive. Draws nothing if both are equal.
LFloat RandomRange(LFloat min, LFloat max);
// Forbids other argument types, which would be converted to one of the two silently.
template <class A, class B>
requires(std::is_arithmetic_v<A>&& std::is_arithmetic_v<B>) void RandomRange(A min, B max) = delete;

// From 0 to 1.
LFloat RandomValue();
// The result of the next RandomValue, without drawing it; for code that must not affect the battle.
LFloat PeekRandomValue();
// From 0 to `max`, in 10000 steps.
LFloat RandomRatio(LFloat max = LFloat::one);
// True with about this probability. Draws nothing for 0 or less.
bool TestRatio(LFloat ratio);

}  // namespace UtilEx
