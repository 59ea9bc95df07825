// Small services of the program for scripts, and for people at a keyboard.
#pragma once

#include "engine/Component.h"

namespace device {

struct ApplicationHelper {
  static void Describe(engine::TypeBuilder<ApplicationHelper>& type);
  // After the current frame, so that everybody hears of it.
  static void Quit();
};

// The program has no collector of its own to switch; scripts call these all the same.
struct GCHelper {
  static void Describe(engine::TypeBuilder<GCHelper>& type) { type.StaticMethods<&EnableGC, &DisableGC>(); }
  static void EnableGC() {}
  static void DisableGC() {}
};

// Escape and Q end the program.
class QuitController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<QuitController>& type) { type.Base<Component>(); }
  void OnFrame() override;
};

}  // namespace device
