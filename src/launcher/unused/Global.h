// Unused: values that parts of the program share by name. Objects that exist only once are reached through
// engine/Service.h, or a static member `current` or `Instance`.
#pragma once

#include <map>
#include <stdexcept>
#include <string>

#include "engine/Value.h"

namespace launcher {

class Global {
 public:
  // Throws when the name is in use.
  static void AddValue(const std::string& name, engine::Value value) {
    if (!ShareVars.emplace(name, std::move(value)).second)
      throw std::invalid_argument("There is a shared value \"" + name + "\" already");
  }
  // Empty for an unknown name.
  static engine::Value GetValue(const std::string& name) {
    const auto found = ShareVars.find(name);
    return found == ShareVars.end() ? engine::Value() : found->second;
  }
  static void RemoveValue(const std::string& name) { ShareVars.erase(name); }
  static void ClearShareVars() { ShareVars.clear(); }

 private:
  static inline std::map<std::string, engine::Value> ShareVars;
};

}  // namespace launcher
