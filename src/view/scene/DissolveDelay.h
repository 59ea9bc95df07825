// Lets its object burn away after a while.
#pragma once

#include "engine/stage/rendering/Renderer.h"

namespace battle {

class DissolveDelay final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DissolveDelay>& type) {
    type.Name("dissolve_delay").Base<Component>();
    type.Fields<&DissolveDelay::delay, &DissolveDelay::duration>();
  }

  // Seconds. Without a duration it is gone at once.
  float delay = 0;
  float duration = 0;

  void OnStarted() override;
  void OnFrame() override;

 private:
  double startTime_ = 0;
  engine::Ref<engine::Material> mat_;
};

}  // namespace battle
