// The game's requirements for its content, so that authors see errors before players do.
#pragma once

#include "packer/Packer.h"

namespace authoring {

// Registers all types of the game.
packer::GameRules MakeRules();

}  // namespace authoring
