// Finds widgets that show nothing: sprites missing in their atlas, and texts without a font.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckWidgets(const engine::SceneObject& root, packer::Content& content);

}  // namespace authoring
