/*
 * Keeps one list of layer names for the whole program and searches it by name or number.
 */
#include "engine/Layers.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<std::string> names(Layers::kCount);

}  // namespace

void Layers::SetNames(std::vector<std::string> all) {
  names = std::move(all);
  // Pads or cuts the list to 32 entries, so that GetName can index every valid layer.
  names.resize(kCount);
}

int32_t Layers::Find(std::string_view name) {
  const auto found = std::find(names.begin(), names.end(), name);
  // Unnamed layers hold an empty text, so an empty name must not match them.
  return name.empty() || found == names.end() ? -1 : static_cast<int32_t>(found - names.begin());
}

std::string_view Layers::GetName(int32_t layer) {
  return layer >= 0 && layer < kCount ? std::string_view(names[static_cast<size_t>(layer)]) : "";
}

}  // namespace engine
