// A line of places in the stage that characters walk along: the children of its object, in their order.
#pragma once

#include "engine/SceneObject.h"

namespace navigation {

struct Waypoint {
  int32_t index = 0;
  engine::Ref<engine::Transform> transform;
};

class MoveLine final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MoveLine>& type);

  // The next one toward the end of the line, or toward its start. Null beyond them, as everywhere here.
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
