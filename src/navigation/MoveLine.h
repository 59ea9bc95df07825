// A line of waypoints for scripts: the children of its object, in their order. No state walks along it.
#pragma once

#include "core/ReadByTicks.h"
#include "engine/SceneObject.h"

namespace navigation {

struct Waypoint {
  int32_t index = 0;
  engine::Ref<engine::Transform> transform;
};

class MoveLine final : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<MoveLine>& type);

  // The next waypoint towards the end of the line, or towards its start. All functions here return null
  // beyond the line.
  const Waypoint* GetNext(const Waypoint& current, bool goForward) const {
    return GetWaypoint(current.index + (goForward ? 1 : -1));
  }
  const Waypoint* GetEndPoint(bool goForward) const {
    return GetWaypoint(goForward ? static_cast<int32_t>(waypoints.size()) - 1 : 0);
  }
  const Waypoint* GetWaypoint(int32_t index) const;

  void OnCreated() override;

  int32_t moveLineID = 0;
  std::vector<Waypoint> waypoints;
};

}  // namespace navigation
