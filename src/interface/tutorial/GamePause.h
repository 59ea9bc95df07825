// Lets the game's time stand still while somebody keeps what this returns. Afterwards it runs at its own
// speed, whatever it was before.
#pragma once

#include <memory>

namespace interface {

std::shared_ptr<void> PauseGameTime();

}  // namespace interface
