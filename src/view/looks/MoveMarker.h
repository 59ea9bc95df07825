// The mark on the ground in front of this device's player. It shows the direction of the stick that moves the
// player.
#pragma once

#include "engine/SceneObject.h"

namespace battle {

class MoveMarker {
 public:
  // Call it late in each frame.
  void Update();

 private:
  engine::Ref<engine::SceneObject> marker_;  // destroyed with its room
};

}  // namespace battle
