// Replaces the launcher's screen in programs without one. Writes its states to the log and accepts every
// update; where a player would have to decide, the program ends with an error.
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
