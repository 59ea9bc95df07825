// Flies a camera from waypoint to waypoint of its scene.
#pragma once

#include "engine/Transform.h"

namespace battle {

// Makes its object and all objects below it waypoints, in this order.
class WaypointCam final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WaypointCam>& type) { type.Base<Component>(); }
  // Waypoints of the scene loaded last.
  static inline std::vector<engine::Ref<engine::Transform>> waypoints;
  void OnCreated() override;
};

class FlyCam final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FlyCam>& type);

  float rotateSpeed = 1;
  float moveSpeed = 10;     // units per second
  float magnitudeMax = 10;  // at this distance from a waypoint the camera flies on to the next one

  void OnFrame() override;

 private:
  size_t currentWaypoint_ = 0;
};

}  // namespace battle
