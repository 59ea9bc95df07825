// The program's arguments, given as name=value. Scripts read them with Launch.Get("name").
#pragma once

#include <map>
#include <span>
#include <string>

#include "engine/TypeBuilder.h"

namespace app {

class LaunchSettings {
 public:
  static void Describe(engine::TypeBuilder<LaunchSettings>& type) {
    type.Name("Launch").StaticMethods<&Get, &Quit>();
    type.StaticProperties<&hasWindow>();
  }

  // Throws for an argument without "=".
  static void Read(std::span<const std::string> arguments);
  // Empty if the argument is missing.
  static std::string Get(const std::string& name);
  static int32_t GetNumber(const std::string& name, int32_t otherwise);
  // Whether a window is open, so that a person may play.
  static inline bool hasWindow = false;
  // Quits the program; called by scripts when they are done.
  static void Quit();

 private:
  static inline std::map<std::string, std::string> settings;
};

}  // namespace app
