// Registers the classes that only scripts use.
#pragma once

namespace script_bridge {

void RegisterTypes();

}  // namespace script_bridge
