// A moment of simulation time until which something lasts. One that is left over when the clock begins again
// counts its whole span anew.
#pragma once

#include "core/SimulationClock.h"

namespace battle {

class Expiry {
 public:
  using LFloat = Lockstep::Math::LFloat;

  // At once, until a span is set.
  Expiry() = default;
  explicit Expiry(LFloat span) : span_(span), time_(core::SimulationClock::Now() + span) {}

  // What lasts up to the moment is over when it comes; a wait for the moment to pass ends one tick later.
  bool IsReached() const { return core::SimulationClock::Now() >= GetTime(); }
  bool IsPassed() const { return core::SimulationClock::Now() > GetTime(); }
  LFloat GetTime() const { return run_ == core::SimulationClock::Run() ? time_ : span_; }

 private:
  LFloat span_;
  LFloat time_;
  int32_t run_ = core::SimulationClock::Run();
};

}  // namespace battle
