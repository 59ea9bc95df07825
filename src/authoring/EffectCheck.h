// Finds parts of status effects and projectiles that do nothing.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckStatusEffects(const engine::SceneObject& root, packer::Content& content);
void CheckProjectiles(const engine::SceneObject& root, packer::Content& content);
// Finds logics that belong to no status effect of the whole content.
void CheckLogics(packer::Content& content);

}  // namespace authoring
