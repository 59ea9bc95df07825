// What the program was started with, as name=value. Scripts read it as Launch.Get("name").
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

  // Throws for an argument of another form.
  static void Read(std::span<const std::string> arguments);
  // Empty when it was not given.
  static std::string Get(const std::string& name);
  static int32_t GetNumber(const std::string& name, int32_t otherwise);
  // Somebody may watch and play.
  static inline bool hasWindow = false;
  // The scripts are done.
  static void Quit();

 private:
  static inline std::map<std::string, std::string> settings;
};

}  // namespace app
