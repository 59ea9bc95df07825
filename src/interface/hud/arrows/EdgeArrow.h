// Calculates the position of an arrow at the edge of the screen. The arrow points from this device's player
// to a target that is off screen.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

#include "engine/base/Geometry.h"

namespace interface {

struct EdgeArrow {
  static constexpr float kMargin = 50;  // distance of arrows from the screen's edges, in pixels

  engine::Vector2 place;      // in screen pixels
  engine::Vector2 direction;  // of length 1

  static bool IsOnScreen(engine::Vector3 point, engine::Vector2 screen) {
    return point.z > 0 && point.x > kMargin && point.x < screen.x - kMargin && point.y > kMargin &&
           point.y < screen.y - kMargin;
  }
  // `target` and `self` are screen points of the game's camera, `screen` is the screen's size. Returns null
  // while the target is on screen.
  static std::optional<EdgeArrow> Towards(engine::Vector3 target, engine::Vector3 self,
                                          engine::Vector2 screen) {
    if (IsOnScreen(target, screen)) return {};
    // A point behind the camera is projected to the opposite side: mirror it back.
    if (target.z <= 0) target = {screen.x - target.x, screen.y - target.y, 0};
    const float x = target.x - self.x, y = target.y - self.y, way = std::sqrt(x * x + y * y);
    const engine::Vector2 direction = way > 0 ? engine::Vector2{x / way, y / way} : engine::Vector2{0, 1};
    const auto inside = [](float value, float size) {
      return std::clamp(value, std::min(kMargin, size / 2), std::max(size - kMargin, size / 2));
    };
    const engine::Vector2 from{inside(self.x, screen.x), inside(self.y, screen.y)};
    const float length =
        std::min(WayToEdge(from.x, direction.x, screen.x), WayToEdge(from.y, direction.y, screen.y));
    return EdgeArrow{{from.x + direction.x * length, from.y + direction.y * length}, direction};
  }

 private:
  // Returns how far the arrow can move along its direction until it reaches the margin on one axis.
  // `direction` is the part along that axis.
  static float WayToEdge(float from, float direction, float size) {
    if (direction == 0) return std::numeric_limits<float>::max();
    const float edge = direction > 0 ? size - kMargin : kMargin;
    return std::max((edge - from) / direction, 0.0f);
  }
};

}  // namespace interface
