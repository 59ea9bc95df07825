// Registers what scripts see of the game beyond the classes of the other layers.
#pragma once

namespace script_bridge {

void RegisterTypes();

}  // namespace script_bridge
