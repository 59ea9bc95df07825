// What is shown is called from inside the simulation's tick, which no error of a picture or a sound may end.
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
