// The simulation's time in seconds, for code below the lockstep loop, which provides it. It restarts at 0
// when a stage begins and when it ends. Times stored before a restart are invalid; see `Run`.
#pragma once

#include "math/LFloat.h"

namespace core {

class SimulationClock {
 public:
  using Source = Lockstep::Math::LFloat (*)();
  static Lockstep::Math::LFloat Now() { return source_ ? source_() : Lockstep::Math::LFloat::zero; }
  static void SetSource(Source source) { source_ = source; }

  // Number of the clock's current run. Times stored in an earlier run are invalid.
  static int32_t Run() { return generation_; }
  // Call when the time restarts at 0.
  static void Restart() { ++generation_; }

 private:
  static inline Source source_ = nullptr;
  static inline int32_t generation_ = 0;
};

}  // namespace core
