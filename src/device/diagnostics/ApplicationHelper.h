// Lets scripts quit the program, and lets players quit it by a key.
#pragma once

#include "engine/Component.h"

namespace device {

struct ApplicationHelper {
  static void Describe(engine::TypeBuilder<ApplicationHelper>& type);
  // Quits the program at the end of the frame. All objects are told before.
  static void Quit();
};

// Functions to switch a garbage collector on and off. Scripts call them, but they do nothing: this program
// has none.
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
