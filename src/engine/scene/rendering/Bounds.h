// An axis-aligned box.
#pragma once

#include <algorithm>

#include "engine/TypeBuilder.h"

namespace engine {

struct Bounds {
  static void Describe(TypeBuilder<Bounds>& type);
  Vector3 center;
  Vector3 size;

  Vector3 GetMin() const { return center - size * 0.5f; }
  Vector3 GetMax() const { return center + size * 0.5f; }
  static Bounds Between(Vector3 low, Vector3 high) { return {(low + high) * 0.5f, high - low}; }
  bool Contains(Vector3 point) const {
    const Vector3 low = GetMin(), high = GetMax();
    return point.x >= low.x && point.y >= low.y && point.z >= low.z && point.x <= high.x &&
           point.y <= high.y && point.z <= high.z;
  }

  // The smallest box around all points; without points an empty box at the origin.
  template <class Points>
  static Bounds Around(const Points& points) {
    if (std::empty(points)) return {};
    Vector3 low = *std::begin(points), high = low;
    for (const Vector3& p : points) {
      low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
      high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    return Between(low, high);
  }
  // The axis-aligned box around this box once `map` has transformed it.
  Bounds Under(const Matrix& map) const {
    const auto reach = [&](float Vector3::*axis) {
      return std::abs(map.x.*axis) * size.x + std::abs(map.y.*axis) * size.y + std::abs(map.z.*axis) * size.z;
    };
    return {map.Point(center), {reach(&Vector3::x), reach(&Vector3::y), reach(&Vector3::z)}};
  }
};

}  // namespace engine
