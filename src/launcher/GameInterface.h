// What the launcher and its scripts ask of the game's interface.
#pragma once

#include <functional>
#include <string>

#include "engine/SceneObject.h"

namespace launcher {

class GameInterface {
 public:
  virtual ~GameInterface() = default;
  // Null where there is none.
  static inline GameInterface* current = nullptr;

  // Loads the screen that shows the launcher's state and hands over its object, or null when there is none of
  // that name. Once it is up it asks the launcher for the configuration: LauncherManager::FetchServerConfig.
  virtual void LoadScreen(const std::string& name,
                          const std::function<void(engine::SceneObject*)>& loaded) = 0;
  // In the player's language; empty for an unknown key.
  virtual std::string GetText(const std::string& /*key*/) const { return {}; }
  // Beside those who listen already.
  virtual void ListenClick(engine::SceneObject& /*object*/, std::function<void()> /*clicked*/) {}
};

}  // namespace launcher
