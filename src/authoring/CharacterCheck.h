// What the template of a character needs, and most of all that of one who fights.
#pragma once

#include "battle/fighters/Character.h"
#include "packer/check/Content.h"

namespace authoring {

// The components that are a `base`: "VTMoveAgentAI" or "..."
std::string NameComponents(const engine::Type& base);

void CheckCharacter(const battle::Character& character, packer::Content& content);

// Those that states show, wherever they stand.
void CheckEffects(packer::Content& content);

}  // namespace authoring
