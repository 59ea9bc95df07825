// What this game asks of its content, so that people hear of faults before a player does.
#pragma once

#include "packer/Packer.h"

namespace authoring {

// Registers all types of the game.
packer::GameRules MakeRules();

}  // namespace authoring
