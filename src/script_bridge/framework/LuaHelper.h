// Basic functions for scripts: they find managers by their names and components by the names of their
// classes, convert functions to callbacks, and split a time into days, hours, minutes and seconds.
#pragma once

#include "engine/TypeBuilder.h"

namespace ScriptFramework {

struct LuaHelper {
  static void Describe(engine::TypeBuilder<LuaHelper>& type);
};

}  // namespace ScriptFramework

namespace script_bridge {

struct LuaTimeHelper {
  static void Describe(engine::TypeBuilder<LuaTimeHelper>& type) { type.StaticMethods<&TimeSpanLua>(); }
  // Splits a time into days, hours, minutes and seconds. Each is a text with at least two digits.
  static std::vector<std::string> TimeSpanLua(double seconds);
};

}  // namespace script_bridge
