// What the template of a character needs so that it can fight.
#pragma once

#include "battle/fighters/Character.h"
#include "packer/check/Content.h"
#include "packer/check/ContentCheck.h"

namespace authoring {

// The components that are a `base`: "VTMoveAgentAI" or "..."
std::string NameComponents(const engine::Type& base);

void CheckCharacter(const battle::Character& character, const packer::Tell& tell);

// Those that states show, wherever they stand.
void CheckEffects(packer::Content& content);

}  // namespace authoring
