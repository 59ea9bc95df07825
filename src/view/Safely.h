// Runs `call` and logs its exceptions. For displays and sounds called inside the simulation's tick, which
// their errors must not end.
#pragma once

#include <exception>

#include "engine/base/Log.h"

namespace battle {

template <class F>
void Safely(const char* what, F&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    engine::Log::Error("{0}: {1}", what, error.what());
  }
}

}  // namespace battle
