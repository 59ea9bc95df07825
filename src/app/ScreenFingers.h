// Lets scripts simulate touches; the rest of the program can't tell them from real ones.
#pragma once

#include "engine/SceneObject.h"

namespace app {

class ScreenFingers {
 public:
  static void Describe(engine::TypeBuilder<ScreenFingers>& type);

  // Begins a touch at an object that a camera shows; `x` and `y` are an offset in the object's own units.
  static void Press(int32_t finger, const engine::Transform* at, float x, float y);
  static void Move(int32_t finger, const engine::Transform* at, float x, float y);
  // Ends the touch at its last position.
  static void Lift(int32_t finger);
};

}  // namespace app
