// A plane in the rendered world, as opposed to the simulated one.
#pragma once

#include <optional>

#include "engine/scene/physics/Physics.h"

namespace interface {

struct Plane {
  static void Describe(engine::TypeBuilder<Plane>& type) { type.Fields<&Plane::normal, &Plane::distance>(); }

  engine::Vector3 normal{0, 0, -1};
  // Distance from the origin; positive if the normal points from the plane to the origin's side.
  float distance = 0;

  static Plane Through(engine::Vector3 point, engine::Vector3 normal) { return {normal, -normal.Dot(point)}; }
  // Returns the point where the ray meets the plane. Null if the ray is parallel to the plane or points away
  // from it.
  std::optional<engine::Vector3> Meet(const engine::Ray& ray) const {
    const float towards = normal.Dot(ray.direction);
    const float way = -(normal.Dot(ray.origin) + distance) / towards;
    if (!(way > 0) || !std::isfinite(way)) return {};
    return ray.At(way);
  }
};

}  // namespace interface
