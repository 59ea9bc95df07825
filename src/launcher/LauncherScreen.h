// The screen that shows the launcher's state. Whoever can show something fills these in when the program
// starts.
#pragma once

#include <functional>
#include <string>

#include "engine/SceneObject.h"

namespace launcher {

struct LauncherScreen {
  // Loads the screen of that name and hands over its object, or null when there is none. Once it is up it
  // asks the launcher for the configuration: LauncherManager::FetchServerConfig.
  static inline std::function<void(const std::string& name, std::function<void(engine::SceneObject*)> loaded)>
      Load;
  // A text of the interface in the player's language; empty for an unknown key.
  static inline std::function<std::string(const std::string& key)> GetText;
};

}  // namespace launcher
