// How many engine objects there are: scene objects, components, materials, textures and all others. What
// plays for hours must not make them more and more.
#pragma once

#include <cstdint>

namespace engine {

int64_t CountObjects();

}  // namespace engine
