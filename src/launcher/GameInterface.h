// Services of the game's user interface that the launcher and its scripts need.
#pragma once

#include <functional>
#include <string>

#include "engine/SceneObject.h"

namespace launcher {

class GameInterface {
 public:
  virtual ~GameInterface() = default;
  // Null in programs without a user interface.
  static inline GameInterface* current = nullptr;

  // Loads the page with this name, which shows the launcher's progress, and passes its object to `loaded`, or
  // null when the page doesn't exist. Once loaded, the page calls LauncherManager::FetchServerConfig.
  virtual void LoadScreen(const std::string& name,
                          const std::function<void(engine::SceneObject*)>& loaded) = 0;
  // The text in the player's language; empty for an unknown key.
  virtual std::string GetText(const std::string& /*key*/) const { return {}; }
  // Calls `clicked` at each click on the object. Click handlers added earlier remain.
  virtual void ListenClick(engine::SceneObject& /*object*/, std::function<void()> /*clicked*/) {}
};

}  // namespace launcher
