// What resources need of parts that know more than they do. Whoever knows fills its hook in when it starts;
// empty ones are skipped.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Transform.h"

namespace VTPackSystem {

struct ResourceHooks {
  // Holds the running battle until the last copy of the result ends; null when none runs.
  static inline std::function<std::shared_ptr<void>()> PauseBattle;
  // Where characters of the current room stand; null without a room.
  static inline std::function<engine::Transform*()> GetSceneRoot;
  // A grey copy of an atlas; an empty atlas when there is none.
  static inline std::function<std::unique_ptr<engine::Object>(const std::string& name, engine::Object* atlas)>
      MakeGrayAtlas;
  static inline std::function<void()> UnloadLauncherUI;

  // Steps of ResourceManager::Initialize.
  static inline std::function<void()> LoadProtos;
  static inline std::function<void()> LoadBanks;
  static inline std::function<std::string()> GetLanguage;
  // Whose texts serve where the player's language has none.
  static inline std::function<std::string()> GetDefaultLanguage;
  // Shows the player why the start cannot go on.
  static inline std::function<void(const std::string& message)> ShowStartError;
};

}  // namespace VTPackSystem
