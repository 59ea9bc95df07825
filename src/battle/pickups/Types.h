// Registers the pickups' types for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterPickupTypes();

}  // namespace battle
