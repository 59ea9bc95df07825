// What game code below the script manager asks of the script runtime. The manager fills it in when it starts;
// until then every answer is none.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/Script.h"
#include "engine/Value.h"

namespace core {

class ScriptHost {
 public:
  // Null where no scripts run.
  static inline ScriptHost* current = nullptr;

  // All results of the global function of that dotted name; nothing when it is missing.
  virtual std::vector<engine::Value> CallFunction(std::string_view name,
                                                  std::span<const engine::Value> arguments) = 0;
  virtual engine::ScriptTable NewTable(int32_t narr, int32_t nrec) = 0;
  // The chunk's first result.
  virtual engine::Value DoString(std::string_view chunk, std::string_view chunkName) = 0;

 protected:
  ~ScriptHost() = default;
};

}  // namespace core
