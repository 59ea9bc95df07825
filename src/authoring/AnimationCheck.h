// Finds states of characters without an animation, and animation clips that are refused.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckAnimations(const engine::SceneObject& root, packer::Content& content);

}  // namespace authoring
