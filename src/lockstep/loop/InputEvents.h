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

  // The id takes the handler out again.
  uint32_t Register(int32_t eventID, Handler handler);
  void Unregister(int32_t eventID, uint32_t callbackID);
  // Handlers in the order they were registered; a change by one of them shows from the next event on. All get
  // the parameters in one form; see LockstepInput::ReadParameters.
  void Invoke(int32_t eventID, const engine::Json& params, uint32_t playerID) const;

 private:
  static inline uint32_t netEventCallbackID = 1;
  std::map<int32_t, std::map<uint32_t, Handler>> netEventMap_;
};

}  // namespace battle
