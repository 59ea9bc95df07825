// Enables and disables colliders when its object's toggle is switched on or off.
#pragma once

#include "engine/scene/physics/EngineCollider.h"

namespace interface {

class UIToggledCollider final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIToggledCollider>& type);
  std::vector<engine::Ref<engine::EngineCollider>> activate;    // enabled while the toggle is on
  std::vector<engine::Ref<engine::EngineCollider>> deactivate;  // enabled while the toggle is off

  void Toggle();
  void OnCreated() override;
};

}  // namespace interface
