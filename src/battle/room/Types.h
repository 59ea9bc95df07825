// Registers the room's types for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterRoomTypes();

}  // namespace battle
