// A long bar as layers of equal size, one over the other: how full the top one is, how many there are and in
// which colours it and the one below are drawn.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

namespace interface {

struct HealthLayers {
  int32_t current = 0;
  int32_t maximum = 0;
  int32_t below = 0;                 // layers under the top one
  size_t color = 0;                  // of the top one
  std::optional<size_t> belowColor;  // none for the background

  // `perLayer` of 0 makes one layer of all.
  static HealthLayers Of(int32_t current, int32_t maximum, int32_t perLayer, size_t colorCount) {
    HealthLayers layers{current, maximum, 0, 0, {}};
    if (perLayer <= 0) return layers;
    // A full layer counts as the top one, not as an empty one above it.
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
