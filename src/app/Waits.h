// Measures how long the player waits for each page, and for the picture after a touch. Prints lines "wait
// NAME MILLISECONDS" for the calling program.
#pragma once

#include <string>

#include "engine/TypeBuilder.h"

namespace app {

class Waits {
 public:
  static void Describe(engine::TypeBuilder<Waits>& type) { type.StaticMethods<&Begin, &End>(); }

  // Starts the measurement of a page.
  static void Begin();
  // The next picture ends the measurement. Its result is printed with this name.
  static void End(const std::string& name);

  static void OnTouch();
  static void OnFrame();
  static void OnPicture();
};

}  // namespace app
