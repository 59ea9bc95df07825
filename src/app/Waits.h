// How long the player has to wait: for each page, and for the picture that answers a touch. Whoever started
// the program is told, as "wait NAME MILLISECONDS".
#pragma once

#include <string>

#include "engine/TypeBuilder.h"

namespace app {

class Waits {
 public:
  static void Describe(engine::TypeBuilder<Waits>& type) { type.StaticMethods<&Begin, &End>(); }

  // From now on the player waits for what comes next.
  static void Begin();
  // The next picture shows what it was.
  static void End(const std::string& name);

  static void OnTouch();
  static void OnFrame();
  static void OnPicture();
};

}  // namespace app
