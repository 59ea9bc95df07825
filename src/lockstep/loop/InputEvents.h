// Handlers of input events. An input event carries parameters instead of a key and reaches every client in
// the same tick.
#pragma once

#include <map>

#include "engine/base/Delegate.h"
#include "engine/base/Json.h"

namespace battle {

class InputEvents {
 public:
  using Handler = engine::Delegate<void(const engine::Json& params, uint32_t playerID)>;

  // Returns the id for `Unregister`.
  uint32_t Register(int32_t eventID, Handler handler);
  void Unregister(int32_t eventID, uint32_t callbackID);
  // Calls the handlers in the order of registration. Handlers added or removed meanwhile count from the next
  // event on.
  void Invoke(int32_t eventID, const engine::Json& params, uint32_t playerID) const;

 private:
  static inline uint32_t netEventCallbackID = 1;
  std::map<int32_t, std::map<uint32_t, Handler>> netEventMap_;
};

}  // namespace battle
