// Activates its target objects when it is enabled, and deactivates them when it is disabled.
#pragma once

#include "engine/SceneObject.h"

namespace core {

class VisibilitySynchronizer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<VisibilitySynchronizer>& type);
  void OnEnabled() override { Switch(true); }
  void OnDisabled() override { Switch(false); }

  std::vector<engine::Ref<engine::SceneObject>> targets;

 private:
  void Switch(bool active);
};

}  // namespace core
