// Lets its object dissolve after some time.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class DissolveDelay final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DissolveDelay>& type) {
    type.Name("dissolve_delay").Base<Component>();
    type.Fields<&DissolveDelay::delay, &DissolveDelay::duration>();
  }

  // Seconds until the object begins to dissolve, and until it has dissolved. If `duration` is 0, it
  // disappears at once.
  float delay = 0;
  float duration = 0;

  void OnStarted() override;
  void OnFrame() override;

 private:
  double startTime_ = 0;
  engine::Ref<engine::Material> mat_;
};

}  // namespace battle
