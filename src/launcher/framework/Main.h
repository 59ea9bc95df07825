// Starts the game. This component of the object "GameManager" in the first scene creates all managers. The
// last of them, GameManager, then starts the launcher.
#pragma once

#include "engine/Component.h"

namespace launcher {

// How the game starts; set in the first scene.
struct MainSettings {
  static void Describe(engine::TypeBuilder<MainSettings>& type);
  bool testScene = false;    // for developers: starts without launcher and interface
  bool showLauncher = true;  // runs the launcher before loading anything
  bool runLua = true;
};

}  // namespace launcher

namespace ScriptFramework {

class Main final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Main>& type);
  launcher::MainSettings mainSettings;
  void OnStarted() override;
};

// Creates the managers in order; skips those whose types aren't registered.
void AddManagers();

}  // namespace ScriptFramework
