// Checks the templates of characters, especially of fighting ones.
#pragma once

#include "battle/fighters/Character.h"
#include "packer/check/Content.h"

namespace authoring {

// All components derived from `base` in one text: their names in quotes, joined by the word "or".
std::string NameComponents(const engine::Type& base);

void CheckCharacter(const battle::Character& character, packer::Content& content);

// Checks that the visual effects played by the states of characters exist, for all of the content.
void CheckEffects(packer::Content& content);

}  // namespace authoring
