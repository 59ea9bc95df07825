// Registers the types of this layer, for content and for scripts.
#pragma once

namespace engine {
class LuaState;
}

namespace VTPackSystem {

void RegisterTypes();
// Lets scripts use the types of this layer without its namespace.
void OpenTypes(engine::LuaState& scripts);

}  // namespace VTPackSystem
