// The game's requirements for its content, so that authors see errors before players do.
#pragma once

#include "packer/Packer.h"

namespace authoring {

// Registers all types of the game and returns the game's rules for its content.
packer::GameRules MakeRules();

}  // namespace authoring
