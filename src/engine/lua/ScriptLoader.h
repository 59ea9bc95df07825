// Finds the files that scripts ask for. The program derives from it to serve them from its own store; the
// one constructed last is used by every script runtime.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

class ScriptLoader {
 public:
  ScriptLoader();
  virtual ~ScriptLoader();
  ScriptLoader(const ScriptLoader&) = delete;

  // The loader constructed last. Null when there is none; files then come from the runtime's search path.
  static inline ScriptLoader* current = nullptr;

  // Source text or compiled chunk, or none. `require "a.b"` asks for "a/b.lua".
  virtual std::optional<std::string> ReadFile(std::string_view name) = 0;
};

}  // namespace engine
