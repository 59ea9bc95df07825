// Fingers that scripts move over the screen. The rest of the program can't tell them from a person's.
#pragma once

#include "engine/SceneObject.h"

namespace app {

class ScreenFingers {
 public:
  static void Describe(engine::TypeBuilder<ScreenFingers>& type);

  // At an object that a camera shows, and so far beside it in the object's own units.
  static void Press(int32_t finger, const engine::Transform* at, float x, float y);
  static void Move(int32_t finger, const engine::Transform* at, float x, float y);
  // Where it is.
  static void Lift(int32_t finger);
};

}  // namespace app
