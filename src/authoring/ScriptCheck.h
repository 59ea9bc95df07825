// Finds names in scripts that don't exist: of templates, scenes, pages and other scripts.
#pragma once

#include "packer/check/Content.h"

namespace authoring {

void CheckScripts(packer::Content& content);

}  // namespace authoring
