// Finds widgets that show nothing: pictures that their atlas lacks, and texts without a font.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckWidgets(const engine::SceneObject& root, packer::Content& content);

}  // namespace authoring
