// Makes a script table from a Lua expression. A `LuaState` must exist.
#pragma once

#include <string>

#include "engine/Script.h"
#include "engine/lua/LuaState.h"

namespace battle {

inline engine::ScriptTable Table(const std::string& expression) {
  return engine::LuaState::current->DoString("return " + expression, "test").at(0).As<engine::ScriptTable>();
}

}  // namespace battle
