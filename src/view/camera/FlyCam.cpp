/*
 * Collects waypoints in a list shared by all cameras and steers a camera through them in an
 * endless round.
 */
#include "view/camera/FlyCam.h"

#include "engine/World.h"

namespace battle {

void WaypointCam::OnCreated() {
  waypoints.clear();
  for (auto* const place : GetSceneObject().GetComponentsInChildren<engine::Transform>(true)) {
    waypoints.emplace_back(place);
  }
}

void FlyCam::Describe(engine::TypeBuilder<FlyCam>& type) {
  using Self = FlyCam;
  type.Base<Component>().Fields<&Self::rotateSpeed, &Self::moveSpeed, &Self::magnitudeMax>();
}

void FlyCam::OnFrame() {
  auto& waypoints = WaypointCam::waypoints;
  std::erase_if(waypoints, [](const auto& waypoint) { return !waypoint; });
  if (waypoints.empty()) return;
  // Starts again after the last waypoint and keeps the index valid when waypoints were removed.
  // The list must not be empty here.
  currentWaypoint_ %= waypoints.size();
  engine::Transform& transform = GetTransform();
  const engine::Vector3 way = waypoints[currentWaypoint_]->GetPosition() - transform.GetPosition();
  const float seconds = engine::Service<engine::World>().GetTime().delta;
  transform.SetRotation(engine::Quaternion::Slerp(
      transform.GetRotation(), engine::Quaternion::LookRotation(way), seconds * rotateSpeed));
  // Flies where the camera looks, not straight at the waypoint, so the path bends as the camera
  // turns.
  transform.SetPosition(transform.GetPosition() + transform.GetForward() * (moveSpeed * seconds));
  if (way.Length() < magnitudeMax) ++currentWaypoint_;
}

}  // namespace battle
