// Where a pointer meets an object's plane, in the object's own space.
#pragma once

#include <optional>

#include "engine/ui/input/Pointers.h"

namespace engine::ui {

// Returns nothing without a camera, and when the camera looks along the plane.
inline std::optional<Vector2> PointOnPlane(const Pointer& pointer, const Transform& plane) {
  const PointerCamera* const seenBy = pointer.camera.Get();
  const Camera* const camera =
      seenBy ? seenBy->GetCamera() : Camera::FindForLayer(plane.GetSceneObject().GetLayer());
  if (!camera) return {};
  const Ray ray = camera->ScreenPointToRay(pointer.position);
  const Matrix into = plane.GetWorldToLocal();
  const Vector3 origin = into.Point(ray.origin), direction = into.Direction(ray.direction);
  const Vector3 met = origin - direction * (origin.z / direction.z);
  if (!std::isfinite(met.x) || !std::isfinite(met.y)) return {};
  return Vector2{met.x, met.y};
}

}  // namespace engine::ui
