// Runs a callback: an error that leaves it is logged and ends only that callback.
#pragma once

#include <exception>
#include <string_view>

#include "engine/Component.h"
#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace engine {

template <class F>
void Guard(const Component& component, F&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    Log::Error("{0} on [{1}]: {2}", component.GetType().GetName(), component.GetSceneObject().GetName(),
               error.what());
  } catch (...) {
    Log::Error("{0} on [{1}]: unknown error", component.GetType().GetName(),
               component.GetSceneObject().GetName());
  }
}

// For callbacks outside of components, such as those of a display that the simulation calls. `what` begins
// the logged line. Returns false after an error.
template <class F>
bool Guard(std::string_view what, F&& call) {
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    Log::Error("{0}: {1}", what, error.what());
    return false;
  }
}

}  // namespace engine
