// A table for tests, written as a script expression; a script state must be there.
#pragma once

#include <string>

#include "engine/Script.h"
#include "engine/lua/LuaState.h"

namespace battle {

inline engine::ScriptTable Table(const std::string& expression) {
  return engine::LuaState::current->DoString("return " + expression, "test").at(0).As<engine::ScriptTable>();
}

}  // namespace battle
