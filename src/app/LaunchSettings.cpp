/*
 * Keeps the program's arguments in a static map, which Read fills and the getters search.
 */
#include "app/LaunchSettings.h"

#include "engine/Application.h"
#include "engine/Service.h"

namespace app {

void LaunchSettings::Read(std::span<const std::string> arguments) {
  for (const std::string& argument : arguments) {
    // Splits at the first "=", so "link=delay=5" gives "link" the value "delay=5". If a name is
    // repeated, the last value counts.
    const size_t equals = argument.find('=');
    if (equals == 0 || equals == argument.npos)
      throw std::invalid_argument("\"" + argument + "\" is not name=value");
    settings[argument.substr(0, equals)] = argument.substr(equals + 1);
  }
}

std::string LaunchSettings::Get(const std::string& name) {
  const auto found = settings.find(name);
  return found == settings.end() ? std::string() : found->second;
}

int32_t LaunchSettings::GetNumber(const std::string& name, int32_t otherwise) {
  const std::string value = Get(name);
  // An empty value, as in "fps=", counts as missing.
  return value.empty() ? otherwise : engine::ParseInt32(value);
}

void LaunchSettings::Quit() {
  engine::Service<engine::Application>().Quit();
}

}  // namespace app
