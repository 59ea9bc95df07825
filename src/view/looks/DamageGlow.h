// Makes a fighter glow for a moment when it is hit.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class DamageGlow final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DamageGlow>& type) { type.Base<Component>(); }

  // Makes the fighter glow. A glow that is still running starts anew.
  void Begin(engine::Color color, float seconds);
  void End();

  void OnFrame() override;
  void OnDisabled() override { End(); }

 private:
  struct Lit {
    engine::Ref<engine::Renderer> renderer;
    size_t index;  // index of the material in the renderer
    engine::Ref<engine::Material> material;
    engine::Color color;
    engine::Color before;
  };
  std::vector<Lit> lit_;
  float left_ = 0;
};

}  // namespace battle
