// Finds attacks that never hit because they start after their animation has ended.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckAttacks(const engine::SceneObject& root, packer::Content& content);

}  // namespace authoring
