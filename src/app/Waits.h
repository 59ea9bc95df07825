// Measures how long the player waits for each page, and for the picture after a touch. Prints lines "wait
// NAME MILLISECONDS" for the calling program.
#pragma once

#include <string>

#include "engine/TypeBuilder.h"

namespace app {

class Waits {
 public:
  static void Describe(engine::TypeBuilder<Waits>& type) { type.StaticMethods<&Begin, &End>(); }

  // Starts to measure how long the player waits for a page.
  static void Begin();
  // Prints the time since `Begin` with this name as soon as the next rendered frame is shown.
  static void End(const std::string& name);

  static void OnTouch();
  // Call after each frame of a program with a display.
  static void OnFrame();
  static void OnPicture();
};

}  // namespace app
