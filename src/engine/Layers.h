// Names of the 32 layers, as given by the project's settings. Each scene object is on one layer.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Layers {
 public:
  static constexpr int32_t kCount = 32;

  // `names` by layer number from 0; a layer without a name gets an empty text.
  static void SetNames(std::vector<std::string> names);
  // -1 when no layer has that name.
  static int32_t Find(std::string_view name);
  // Empty for a layer without a name.
  static std::string_view GetName(int32_t layer);
};

}  // namespace engine
