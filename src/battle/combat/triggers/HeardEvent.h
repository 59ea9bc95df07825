// An event that designers name for a stage node or a state's trigger. Counts only what all clients of a match
// hear in the same tick.
#pragma once

#include <string>

#include "engine/Component.h"

namespace battle {

class HeardEvent {
 public:
  // Listens until `owner`, which contains this object, ends. Does nothing without a name.
  void Listen(engine::Component& owner, const std::string& eventName);
  // Whether the event was sent since the last `Clear`.
  bool IsHeard();
  void Clear() { isHeard_ = false; }

 private:
  void OnHeard(const engine::Component& owner);

  std::string name_;
  bool isHeard_ = false;
};

}  // namespace battle
