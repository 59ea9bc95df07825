// Flies a camera round along the waypoints of its scene.
#pragma once

#include "engine/Transform.h"

namespace battle {

// Marks the points along which a camera flies: its object and all below, in their order.
class WaypointCam final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WaypointCam>& type) { type.Base<Component>(); }
  // Of the scene that came last.
  static inline std::vector<engine::Ref<engine::Transform>> waypoints;
  void OnCreated() override;
};

class FlyCam final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FlyCam>& type);

  float rotateSpeed = 1;
  float moveSpeed = 10;     // units a second
  float magnitudeMax = 10;  // so near counts as there

  void OnFrame() override;

 private:
  size_t currentWaypoint_ = 0;
};

}  // namespace battle
