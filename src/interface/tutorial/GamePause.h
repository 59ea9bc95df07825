// Pauses the game's time until the last copy of the result is gone. The speed is then 1, whatever it was
// before.
#pragma once

#include <memory>

namespace interface {

std::shared_ptr<void> PauseGameTime();

}  // namespace interface
