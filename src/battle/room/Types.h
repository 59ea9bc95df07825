// Makes the types of rooms known: templates, scripts and look-ups by type need it.
#pragma once

namespace battle {

void RegisterRoomTypes();

}  // namespace battle
