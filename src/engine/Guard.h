// Runs a callback of a component: an error that leaves it is logged and ends only that callback.
#pragma once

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

}  // namespace engine
