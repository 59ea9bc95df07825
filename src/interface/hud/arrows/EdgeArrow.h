// Where on a circle around this device's player an arrow stands that points at somebody off screen.
#pragma once

#include <cmath>
#include <optional>

#include "engine/base/Geometry.h"

struct EdgeArrow {
  static constexpr float kMargin = 50;  // pixels

  engine::Vector2 place;      // on the screen
  engine::Vector2 direction;  // one long

  static bool IsOnScreen(engine::Vector3 point, engine::Vector2 screen) {
    return point.z > 0 && point.x > kMargin && point.x < screen.x - kMargin && point.y > kMargin &&
           point.y < screen.y - kMargin;
  }
  // From screen points of the game's camera; none while the target is on screen.
  static std::optional<EdgeArrow> Towards(engine::Vector3 target, engine::Vector3 self,
                                          engine::Vector2 screen) {
    if (IsOnScreen(target, screen)) return {};
    // What is behind the camera is seen mirrored.
    if (target.z <= 0) target = {screen.x - target.x, screen.y - target.y, 0};
    const float x = target.x - self.x, y = target.y - self.y, way = std::sqrt(x * x + y * y);
    const engine::Vector2 direction = way > 0 ? engine::Vector2{x / way, y / way} : engine::Vector2{0, 1};
    const float radius = screen.x * 0.5f;
    return EdgeArrow{{self.x + direction.x * radius, self.y + direction.y * radius}, direction};
  }
};
