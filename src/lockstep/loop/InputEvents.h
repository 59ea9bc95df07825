// Who handles which input events: inputs that carry parameters instead of a key, and arrive in the same tick
// on every client.
#pragma once

#include <map>

#include "engine/base/Delegate.h"
#include "engine/base/Json.h"

namespace battle {

class InputEvents {
 public:
  using Handler = engine::Delegate<void(const engine::Json& params, uint32_t playerID)>;
  using ObjectHandler = engine::Delegate<void(std::shared_ptr<engine::JsonObject> params, int32_t playerID)>;

  // The id takes the handler out again.
  uint32_t Register(int32_t eventID, Handler handler);
  void Unregister(int32_t eventID, uint32_t callbackID);
  // Handlers in the order they were registered; a change by one of them shows from the next event on.
  void Invoke(int32_t eventID, const engine::Json& params, uint32_t playerID) const;

  // For a handler that wants the object that was sent, whether or not it has travelled. Other parameters
  // give it null.
  static Handler WithObject(ObjectHandler handler);

 private:
  static inline uint32_t netEventCallbackID = 1;
  std::map<int32_t, std::map<uint32_t, Handler>> netEventMap;
};

}  // namespace battle
