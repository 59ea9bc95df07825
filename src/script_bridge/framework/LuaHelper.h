// Gives framework scripts access to the program: managers by name, components by class name, callables, and
// parts of a time span.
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
  // Days, hours, minutes and seconds, each as a text with at least two digits.
  static std::vector<std::string> TimeSpanLua(double seconds);
};

}  // namespace script_bridge
