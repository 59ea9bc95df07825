/*
 * Keeps a table of handlers for each event and runs those of an incoming event, each in its own
 * GuardStep.
 */
#include "lockstep/loop/InputEvents.h"

#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using engine::Json;

uint32_t InputEvents::Register(int32_t eventID, Handler handler) {
  // The counter is shared by all instances and rises with each call, so the order of ids in a
  // table is the order of registration.
  const uint32_t id = netEventCallbackID++;
  if (!netEventMap_[eventID].emplace(id, std::move(handler)).second) {
    engine::Log::Error("RegisterInputNetEvent:{0} failed, because it's already registed!", eventID);
  }
  return id;
}

void InputEvents::Unregister(int32_t eventID, uint32_t callbackID) {
  const auto table = netEventMap_.find(eventID);
  if (table != netEventMap_.end()) table->second.erase(callbackID);
}

void InputEvents::Invoke(int32_t eventID, const Json& params, uint32_t playerID) const {
  if (eventID == 0) return;
  const auto table = netEventMap_.find(eventID);
  if (table == netEventMap_.end()) {
    engine::Log::Error("InvokeInputNetEvent eventID[{0}] does not have event bounded.", eventID);
    return;
  }
  // Copied: a handler may unregister itself or others while the loop runs, which would invalidate
  // the loop's iterator.
  const auto handlers = table->second;
  for (const auto& [id, handler] : handlers) {
    if (handler) GuardStep("input event handler", [&] { handler(params, playerID); });
  }
}

}  // namespace battle
