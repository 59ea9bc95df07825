// How many engine objects exist: scene objects, components, materials, textures and all others. A number that
// keeps growing over many matches shows a leak.
#pragma once

#include <cstdint>

namespace engine {

int64_t CountObjects();

}  // namespace engine
