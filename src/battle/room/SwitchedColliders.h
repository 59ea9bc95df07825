// Walls and areas of the scene that are switched on or off during a match: they are there for the simulation,
// or not, like the objects that they belong to.
#pragma once

#include "battle/room/RoomRegistry.h"

namespace battle {

class SwitchedColliders {
 public:
  // In a tick, after the object was switched.
  void Follow(engine::SceneObject& object);
  // In the next one: what its loaders make is there by then.
  void FollowLate();

 private:
  void Update(const engine::SceneObject& root);

  Refs<engine::SceneObject> switched_;  // in the last tick
  Refs<VTColliderProxy> lateWalls_;     // that came during the match
  Refs<VTColliderProxy> closedAreas_;   // switched off with their objects
};

}  // namespace battle
