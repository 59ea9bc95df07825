// Registers the types of this layer, for content and for scripts.
#pragma once

namespace battle {

void RegisterDataTypes();

// Registers the records and managers of the tables; called by RegisterDataTypes.
void RegisterDataManagers();

}  // namespace battle
