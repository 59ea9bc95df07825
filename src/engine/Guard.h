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

// Runs a callback that belongs to no component. Logs an error as "<what>: <error>" and then returns false.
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
