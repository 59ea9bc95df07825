// The display, as the platform reports it. Pixels count from the bottom left.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/Geometry.h"

namespace engine {

enum class ScreenOrientation : uint8_t { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

struct Screen {
  static std::unique_ptr<Screen> Make() { return std::make_unique<Screen>(); }

  // Size of the area drawn to, in pixels.
  int32_t width = 1280;
  int32_t height = 720;
  // Size of the whole display, in pixels.
  Vector2Int resolution{1280, 720};
  float dpi = 96;
  // The part of the area drawn to that is free of notches and rounded corners.
  Rect safeArea{0, 0, 1280, 720};
  ScreenOrientation orientation = ScreenOrientation::LandscapeLeft;
  // Settings that the platform applies.
  bool autorotateToPortrait = false;
  bool autorotateToPortraitUpsideDown = false;
  bool autorotateToLandscapeLeft = true;
  bool autorotateToLandscapeRight = true;
  bool neverSleeps = false;
};

}  // namespace engine
