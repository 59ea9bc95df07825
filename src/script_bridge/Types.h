// Registers the types that exist only for scripts.
#pragma once

namespace script_bridge {

void RegisterTypes();

}  // namespace script_bridge
