// Pauses particle systems while they are not on the screen.
#pragma once

#include "engine/scene/rendering/ParticleSystem.h"

namespace battle {

class VisibleController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<VisibleController>& type) { type.Base<Component>(); }

  // Adds this component to every object below its own that has particles.
  void OnCreated() override;
  void OnFrame() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> own_;
};

}  // namespace battle
