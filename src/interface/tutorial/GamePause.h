// Pauses the game's time. The pause ends when the last copy of the returned pointer is released. The time
// scale is then 1, whatever it was before the pause.
#pragma once

#include <memory>

namespace interface {

std::shared_ptr<void> PauseGameTime();

}  // namespace interface
