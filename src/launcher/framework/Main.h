// The start of the game: a component of the object "GameManager" in the first scene. It makes all managers,
// and the last of them takes over.
#pragma once

#include "engine/Component.h"

namespace launcher {

// How the game starts; set in the first scene.
struct MainSettings {
  static void Describe(engine::TypeBuilder<MainSettings>& type);
  bool testScene = false;    // for developers: neither launcher nor interface
  bool showLauncher = true;  // the launcher runs before anything is loaded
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

// Makes the managers in their order. Those whose classes the program doesn't have are left out.
void AddManagers();

}  // namespace ScriptFramework
