// A moment of simulation time at which something ends. If the clock restarts meanwhile, the whole span counts
// again from 0.
#pragma once

#include "core/SimulationClock.h"

namespace battle {

class Expiry {
 public:
  using LFloat = Lockstep::Math::LFloat;

  // Creates an expiry that is already reached.
  Expiry() = default;
  explicit Expiry(LFloat span) : span_(span), time_(core::SimulationClock::Now() + span) {}

  // Use `IsReached` for effects that end in the tick of that moment, `IsPassed` for waits that end one tick
  // later.
  bool IsReached() const { return core::SimulationClock::Now() >= GetTime(); }
  bool IsPassed() const { return core::SimulationClock::Now() > GetTime(); }
  LFloat GetTime() const { return generation_ == core::SimulationClock::Run() ? time_ : span_; }

 private:
  LFloat span_;
  LFloat time_;
  int32_t generation_ = core::SimulationClock::Run();
};

}  // namespace battle
