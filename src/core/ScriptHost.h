// Access to the script runtime for C++ code in lower layers. LuaManager implements it.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/Script.h"
#include "engine/Value.h"

namespace core {

class ScriptHost {
 public:
  // Null before the scripts start and in programs without scripts.
  static inline ScriptHost* current = nullptr;

  // Calls a global function by its dotted name and returns all results; empty if it doesn't exist.
  virtual std::vector<engine::Value> CallFunction(std::string_view name,
                                                  std::span<const engine::Value> arguments) = 0;
  virtual engine::ScriptTable NewTable(int32_t narr, int32_t nrec) = 0;
  // Returns the first result of the chunk.
  virtual engine::Value DoString(std::string_view chunk, std::string_view chunkName) = 0;

 protected:
  ~ScriptHost() = default;
};

}  // namespace core
