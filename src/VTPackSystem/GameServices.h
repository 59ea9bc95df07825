// Services of the game that resource loading and configuration need. The defaults here are for programs
// without battles, texts and interface.
#pragma once

#include <memory>
#include <string>

#include "engine/Transform.h"
#include "engine/base/Provided.h"

namespace VTPackSystem {

class GameServices {
 public:
  static inline engine::Provided<GameServices> current;

  virtual ~GameServices() = default;

  // Marks the running battle as loading until all copies of the result are released: its `IsPaused` is true,
  // but its ticks go on. Null without a battle.
  virtual std::shared_ptr<void> PauseBattle() { return nullptr; }
  // Parent of the current room's characters; null without a room.
  virtual engine::Transform* GetSceneRoot() { return nullptr; }
  // A greyscale copy of an atlas; an empty atlas if the original is null.
  virtual std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& /*name*/,
                                                        engine::Object* /*atlas*/) {
    return nullptr;
  }
  virtual void UnloadLauncherUI() {}

  // ResourceManager::Initialize calls these functions while the game starts.
  virtual void LoadProtos() {}
  virtual void LoadBanks() {}
  virtual std::string GetLanguage() { return {}; }
  // The language used for texts that the player's language lacks.
  virtual std::string GetDefaultLanguage() { return {}; }
  // Passes the texts of the current language to the user interface.
  virtual void InstallLocalization(const std::string& /*data*/) {}
  // Tells the player why the game can't start.
  virtual void ShowStartError(const std::string& /*message*/) {}
};

}  // namespace VTPackSystem
