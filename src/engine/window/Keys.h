// Converts key codes of SDL to Key.
#pragma once

#include "engine/Input.h"

namespace engine {

// Key::None for an unknown code.
Key ToKey(int32_t sdlKeycode);

}  // namespace engine
