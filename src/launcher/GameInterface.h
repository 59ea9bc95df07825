// Services of the game's interface that the launcher and its scripts need.
#pragma once

#include <functional>
#include <string>

#include "engine/SceneObject.h"

namespace launcher {

class GameInterface {
 public:
  virtual ~GameInterface() = default;
  // Null without an interface.
  static inline GameInterface* current = nullptr;

  // Loads the launcher's screen by name and passes its object to `loaded`, or null when it doesn't exist. The
  // loaded screen then calls LauncherManager::FetchServerConfig.
  virtual void LoadScreen(const std::string& name,
                          const std::function<void(engine::SceneObject*)>& loaded) = 0;
  // The text in the player's language; empty for an unknown key.
  virtual std::string GetText(const std::string& /*key*/) const { return {}; }
  // Adds a click handler and keeps existing ones.
  virtual void ListenClick(engine::SceneObject& /*object*/, std::function<void()> /*clicked*/) {}
};

}  // namespace launcher
