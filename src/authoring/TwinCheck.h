// Warns of things with equal names where the game finds only one of them.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

// Checks the states of characters and the status effects of fighters.
void CheckTwins(packer::Content& content);

// Checks the points of a battle configuration that ask the server what appears there.
void CheckPointTwins(const engine::SceneObject& configuration, packer::Content& content);

}  // namespace authoring
