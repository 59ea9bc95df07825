// The mark ahead of this device's player, on the side to which its stick points.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class MoveMarker {
 public:
  // Late in each frame.
  void Update();

 private:
  engine::Ref<engine::SceneObject> marker_;  // goes with its room
};

}  // namespace battle
