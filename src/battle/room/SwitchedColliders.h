// Adds and removes the colliders of walls and trigger areas that are switched on or off during a match.
#pragma once

#include "battle/room/RoomRegistry.h"

namespace battle {

class SwitchedColliders {
 public:
  // Call it in a tick, after the object was switched.
  void Follow(engine::SceneObject& object);
  // Updates the objects again one tick later, when their loaders have created all colliders.
  void FollowLate();

 private:
  void Update(const engine::SceneObject& root);

  RefList<engine::SceneObject> switched_;  // objects switched in the last tick
  RefList<VTColliderProxy> lateWalls_;     // colliders added during the match
  RefList<VTColliderProxy> closedAreas_;   // trigger areas disabled because their objects were switched off
};

}  // namespace battle
