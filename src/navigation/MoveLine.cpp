/*
 * Numbers the object's children as waypoints on creation and looks them up by number.
 */
#include "navigation/MoveLine.h"

namespace navigation {

void MoveLine::Describe(engine::TypeBuilder<MoveLine>& type) {
  type.Base<Component>().Fields<&MoveLine::moveLineID>();
}

void MoveLine::OnCreated() {
  for (engine::Transform* child : GetTransform().GetChildren()) {
    // The size before the push gives 0, 1, 2 and so on; GetNext relies on this to step by one.
    waypoints.push_back({static_cast<int32_t>(waypoints.size()), child});
  }
}

const Waypoint* MoveLine::GetWaypoint(int32_t index) const {
  const bool exists = index >= 0 && static_cast<size_t>(index) < waypoints.size();
  return exists ? &waypoints[static_cast<size_t>(index)] : nullptr;
}

}  // namespace navigation
