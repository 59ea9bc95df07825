// The one random source of the simulation. All clients make the same draws in the same order, so each draw
// and each case without one counts. Main thread only.
#pragma once

#include <string>
#include <type_traits>

#include "math/LFloat.h"

namespace UtilEx {

using Lockstep::Math::LFloat;

// What the generator needs of the lockstep manager, which derives from this.
class RandomTracer {
 public:
  // Writes every simulated object to a file after each tick.
  bool dumpObjs = false;
  // Then also traces the call stack of every draw into _sb.
  bool dumpRndDetails = false;
  // Writes out and closes the files of a run that is over.
  virtual void CloseLogFile() = 0;

 protected:
  ~RandomTracer() = default;
};
// Null while there is no lockstep manager: nothing is traced.
inline RandomTracer* randomTracer = nullptr;

// 1 starts a run.
inline uint64_t intSeed = 1;
// Draws since the run began.
inline int32_t rndCalls = 0;
// All clients of a battle begin it with the same draws. What was drawn while it loaded doesn't count.
inline void ResetSeed() {
  intSeed = 1;
  rndCalls = 0;
}
// The trace. The lockstep manager writes it out and clears it.
inline std::string _sb;

// Turns a 15-bit draw into a fraction.
inline constexpr LFloat sNum{32767};
// Ratio draws reach from 0 to this, both included.
inline constexpr int32_t kRatioMax = 10000;

// From min to max, both included. Always one draw.
int32_t RandomRange(int32_t min, int32_t max);
int32_t RandomRangeInt(int32_t min, int32_t max);
// Both ends included. No draw when they are equal.
LFloat RandomRange(LFloat min, LFloat max);
// Other numbers would silently pick one of the two.
template <class A, class B>
requires(std::is_arithmetic_v<A>&& std::is_arithmetic_v<B>) void RandomRange(A min, B max) = delete;

// From 0 to 1.
LFloat RandomValue();
// What the next RandomValue will give, without drawing it: looking on must not change a battle.
LFloat PeekRandomValue();
// From 0 to `max`, in ten thousand steps.
LFloat RandomRatio(LFloat max = LFloat::one);
// True with about this probability; no draw for 0 and less.
bool TestRatio(LFloat ratio);

}  // namespace UtilEx
