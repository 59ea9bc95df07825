// Pauses the game's time until the last copy of the returned pointer is released. The time scale is then 1,
// whatever it was before.
#pragma once

#include <memory>

namespace interface {

std::shared_ptr<void> PauseGameTime();

}  // namespace interface
