// Flies a camera along the waypoints of its scene.
#pragma once

#include "engine/Transform.h"

namespace battle {

// Marks waypoints: its object and all objects below, in order.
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
  float magnitudeMax = 10;  // distance at which a waypoint counts as reached

  void OnFrame() override;

 private:
  size_t currentWaypoint_ = 0;
};

}  // namespace battle
