// The platform's keys as the program knows them.
#pragma once

#include "engine/Input.h"

namespace engine {

// Key::None for those that it doesn't know.
Key ToKey(int32_t sdlKeycode);

}  // namespace engine
