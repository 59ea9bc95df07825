#include "lockstep/loop/InputEvents.h"

#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using engine::Json;

uint32_t InputEvents::Register(int32_t eventID, Handler handler) {
  const uint32_t id = netEventCallbackID++;
  if (!netEventMap[eventID].emplace(id, std::move(handler)).second) {
    engine::Log::Error("RegisterInputNetEvent:{0} failed, because it's already registed!", eventID);
  }
  return id;
}

void InputEvents::Unregister(int32_t eventID, uint32_t callbackID) {
  const auto table = netEventMap.find(eventID);
  if (table != netEventMap.end()) table->second.erase(callbackID);
}

void InputEvents::Invoke(int32_t eventID, const Json& params, uint32_t playerID) const {
  if (eventID == 0) return;
  const auto table = netEventMap.find(eventID);
  if (table == netEventMap.end()) {
    engine::Log::Error("InvokeInputNetEvent eventID[{0}] does not have event bounded.", eventID);
    return;
  }
  const auto handlers = table->second;
  for (const auto& [id, handler] : handlers) {
    if (handler) GuardStep("input event handler", [&] { handler(params, playerID); });
  }
}

InputEvents::Handler InputEvents::WithObject(ObjectHandler handler) {
  return [handler = std::move(handler)](const Json& params, uint32_t playerID) {
    std::shared_ptr<engine::JsonObject> object;
    if (params.IsObject()) {
      object = params.ObjectPointer();
    } else if (params.IsArray()) {
      object = std::make_shared<engine::JsonObject>();
      for (const Json& member : params.Elements().Items()) {
        object->Set(member["name"].ToText(), member["value"]);
      }
    }
    handler(std::move(object), static_cast<int32_t>(playerID));
  };
}

}  // namespace battle
