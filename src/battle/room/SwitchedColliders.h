// Adds and removes the colliders of walls and trigger areas that are switched on or off during a match.
#pragma once

#include "battle/room/RoomRegistry.h"

namespace battle {

class SwitchedColliders {
 public:
  // Adds or removes the colliders of an object that was just switched on or off. Call it in a tick.
  void Follow(engine::SceneObject& object);
  // Repeats `Follow` for the objects switched in the last tick, as some of their colliders may have been
  // created only since then.
  void FollowLate();

 private:
  void Update(const engine::SceneObject& root);

  RefList<engine::SceneObject> switched_;  // objects switched in the last tick
  RefList<VTColliderProxy> closedAreas_;   // trigger areas disabled because their objects were switched off
};

}  // namespace battle
