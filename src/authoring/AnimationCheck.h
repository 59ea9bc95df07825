// Finds states without the animation that they play, and animation clips that are refused.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckAnimations(packer::Content& content);

}  // namespace authoring
