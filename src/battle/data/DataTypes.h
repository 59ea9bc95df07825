// Registers the types of this layer, for content and for scripts.
#pragma once

#include "engine/TypeBuilder.h"

namespace battle {

using engine::AddTypes;

void RegisterDataTypes();

// Registers the records and managers of the tables; called by RegisterDataTypes.
void RegisterDataManagers();

}  // namespace battle
