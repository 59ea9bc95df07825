// The simulation's clock in seconds, as code below the lockstep loop reads it. The loop provides it; it reads
// 0 while no stage runs, so that an expiry stored before a stage means the same on every client.
#pragma once

#include "math/LFloat.h"

namespace core {

class SimulationClock {
 public:
  using Source = Lockstep::Math::LFloat (*)();
  static Lockstep::Math::LFloat Now() { return source_ ? source_() : Lockstep::Math::LFloat::zero; }
  static void SetSource(Source source) { source_ = source; }

  // Which run of the clock this is: moments kept from an earlier one mean nothing any more.
  static int32_t Run() { return run_; }
  // It begins again at 0.
  static void Restart() { ++run_; }

 private:
  static inline Source source_ = nullptr;
  static inline int32_t run_ = 0;
};

}  // namespace core
