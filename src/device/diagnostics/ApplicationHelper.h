// Lets scripts quit the program, and players quit it by a key.
#pragma once

#include "engine/Component.h"

namespace device {

struct ApplicationHelper {
  static void Describe(engine::TypeBuilder<ApplicationHelper>& type);
  // Quits after the current frame, so that all objects are notified.
  static void Quit();
};

// Scripts call these, but the program has no garbage collector to switch.
struct GCHelper {
  static void Describe(engine::TypeBuilder<GCHelper>& type) { type.StaticMethods<&EnableGC, &DisableGC>(); }
  static void EnableGC() {}
  static void DisableGC() {}
};

// Quits the program when Escape or Q is pressed.
class QuitController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<QuitController>& type) { type.Base<Component>(); }
  void OnFrame() override;
};

}  // namespace device
