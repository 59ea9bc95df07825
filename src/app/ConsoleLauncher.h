// Replaces the launcher's page in programs that don't display it. Accepts every update. If the start fails or
// needs another decision of the player, logs an error and quits the program.
#pragma once

#include "engine/Component.h"
#include "launcher/UpdateState.h"

namespace app {

class ConsoleLauncher final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ConsoleLauncher>& type) { type.Base<Component>(); }
  static engine::SceneObject* Load(const std::string& name);

  void OnStarted() override;

 private:
  static void OnUpdateState(launcher::UpdateState state, std::string text);
};

}  // namespace app
