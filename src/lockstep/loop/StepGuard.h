// Runs one part of a tick. An exception ends only that part: it is logged and the tick continues, the same on
// every client.
#pragma once

#include "engine/Component.h"

namespace battle {

void LogStepError(std::string_view who, const std::exception& error);
void LogStepError(const engine::Component& who, const std::exception& error);

template <class Who, class F>
void GuardStep(const Who& who, F&& step) {
  try {
    step();
  } catch (const std::exception& error) {
    LogStepError(who, error);
  }
}

}  // namespace battle
