/*
 * Registers the fields of both triggers and draws the random span of TimerTrigger.
 */
#include "lockstep/states/TimerTriggers.h"

#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"

namespace battle {

void DelayTrigger::Describe(engine::TypeBuilder<DelayTrigger>& type) {
  type.Base<BaseTrigger>();
  type.Fields<&DelayTrigger::delayTime>();
}

void TimerTrigger::Describe(engine::TypeBuilder<TimerTrigger>& type) {
  type.Base<BaseTrigger>();
  type.Fields<&TimerTrigger::duration, &TimerTrigger::plusOrMinusDuration>();
}

Expiry::LFloat TimerTrigger::GetDuration() const {
  // Separate statements fix the order of the draws, which a single expression would leave open.
  // Draws of 0.75 and 0.25 turn duration 5 with spread 2 into 5 + 1.5 - 0.5 = 6.
  const Expiry::LFloat more = UtilEx::RandomValue() * plusOrMinusDuration;
  const Expiry::LFloat less = UtilEx::RandomValue() * plusOrMinusDuration;
  return duration + more - less;
}

}  // namespace battle
