// Switches colliders with the toggle on its object.
#pragma once

#include "engine/stage/physics/EngineCollider.h"

namespace interface {

class UIToggledCollider final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIToggledCollider>& type);
  std::vector<engine::Ref<engine::EngineCollider>> activate;    // on while the toggle is
  std::vector<engine::Ref<engine::EngineCollider>> deactivate;  // on while it isn't

  void Toggle();
  void OnCreated() override;
};

}  // namespace interface
