// A set of layers, stored as one bit for each.
#pragma once

#include <cstdint>

namespace engine {

struct LayerMask {
  int32_t bits = 0;
  static constexpr int32_t Bit(int32_t layer) { return static_cast<int32_t>(1u << (layer & 31)); }
  static constexpr LayerMask All() { return {-1}; }
  constexpr bool Has(int32_t layer) const { return (bits & Bit(layer)) != 0; }
  constexpr bool operator==(const LayerMask&) const = default;
};

}  // namespace engine
