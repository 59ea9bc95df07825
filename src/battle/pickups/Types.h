// Makes the types of pickups known: templates, scripts and look-ups by type need it.
#pragma once

namespace battle {

void RegisterPickupTypes();

}  // namespace battle
