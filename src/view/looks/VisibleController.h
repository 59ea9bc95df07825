// Pauses particles that nobody sees.
#pragma once

#include "engine/stage/rendering/ParticleSystem.h"

namespace battle {

class VisibleController final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<VisibleController>& type) { type.Base<Component>(); }

  // Every object below with particles gets one of its own.
  void OnCreated() override;
  void OnFrame() override;

 private:
  std::vector<engine::Ref<engine::ParticleSystem>> own_;
};

}  // namespace battle
