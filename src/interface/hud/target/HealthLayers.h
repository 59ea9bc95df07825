// Splits a long health bar into layers of equal size. Calculates how full the top layer is, how many layers
// lie below it, and their colours.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

namespace interface {

struct HealthLayers {
  int32_t current = 0;
  int32_t maximum = 0;
  int32_t below = 0;                 // number of layers below the top one
  size_t color = 0;                  // colour index of the top layer
  std::optional<size_t> belowColor;  // colour index of the next layer; null for the background

  // `perLayer` is the health of one layer; 0 makes a single layer.
  static HealthLayers Of(int32_t current, int32_t maximum, int32_t perLayer, size_t colorCount) {
    HealthLayers layers{current, maximum, 0, 0, {}};
    if (perLayer <= 0) return layers;
    // Use `current - 1`, so that a layer that is exactly full is the top one, not an empty one above it.
    if (current > perLayer) layers.below = (current - 1) / perLayer;
    const int64_t under = int64_t{layers.below} * perLayer;
    layers.current = static_cast<int32_t>(current - under);
    layers.maximum = static_cast<int32_t>(maximum - under < perLayer ? maximum - under : perLayer);
    if (layers.below == 0 || colorCount < 2) return layers;
    layers.color = static_cast<size_t>(layers.below) % colorCount;
    layers.belowColor = (layers.color != 0 ? layers.color : colorCount) - 1;
    return layers;
  }
};

}  // namespace interface
