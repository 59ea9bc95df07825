// A plane of the rendered world.
#pragma once

#include <optional>

#include "engine/scene/physics/Physics.h"

namespace interface {

struct Plane {
  static void Describe(engine::TypeBuilder<Plane>& type) { type.Fields<&Plane::normal, &Plane::distance>(); }

  engine::Vector3 normal{0, 0, -1};
  float distance = 0;  // distance from the origin, against the normal

  static Plane Through(engine::Vector3 point, engine::Vector3 normal) { return {normal, -normal.Dot(point)}; }
  // Where the ray meets the plane; null if it runs parallel or away.
  std::optional<engine::Vector3> Meet(const engine::Ray& ray) const {
    const float towards = normal.Dot(ray.direction);
    const float way = -(normal.Dot(ray.origin) + distance) / towards;
    if (!(way > 0) || !std::isfinite(way)) return {};
    return ray.At(way);
  }
};

}  // namespace interface
