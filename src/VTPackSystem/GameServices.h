// What resources and configuration ask of the game around them. This class itself answers as one without
// battles, texts or an interface does.
#pragma once

#include <memory>
#include <string>

#include "engine/Transform.h"
#include "engine/base/Port.h"

namespace VTPackSystem {

class GameServices : public engine::Port<GameServices> {
 public:
  virtual ~GameServices() = default;

  // Holds the running battle until the last copy of the result ends; null when none runs.
  virtual std::shared_ptr<void> PauseBattle() { return nullptr; }
  // Where characters of the current room stand; null without a room.
  virtual engine::Transform* GetSceneRoot() { return nullptr; }
  // A grey copy of an atlas; an empty atlas when there is none.
  virtual std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& /*name*/,
                                                        engine::Object* /*atlas*/) {
    return nullptr;
  }
  virtual void UnloadLauncherUI() {}

  // Steps of ResourceManager::Initialize.
  virtual void LoadProtos() {}
  virtual void LoadBanks() {}
  virtual std::string GetLanguage() { return {}; }
  // Whose texts serve where the player's language has none.
  virtual std::string GetDefaultLanguage() { return {}; }
  // The texts of the current language, for the interface.
  virtual void InstallLocalization(const std::string& /*data*/) {}
  // Shows the player why the start cannot go on.
  virtual void ShowStartError(const std::string& /*message*/) {}
};

}  // namespace VTPackSystem
