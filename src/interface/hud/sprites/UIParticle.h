// Particles inside a panel that clips: they end at its edges like its widgets.
#pragma once

#include "engine/stage/rendering/RenderHooks.h"
#include "engine/stage/rendering/Renderer.h"
#include "engine/ui/Panel.h"

namespace interface {

class UIParticle final : public engine::Component, public engine::RenderWatcher {
 public:
  // As the shader wants it: a point of the world in parts of the rectangle from its centre, and how sharp the
  // edges are.
  struct Clip {
    engine::Vector4 range;
    engine::Vector2 sharpness{1000, 1000};
    void Take(const engine::ui::Panel& panel);
  };
  static void Describe(engine::TypeBuilder<UIParticle>& type);

  float brightPow = 2;

  void Refresh();

  void OnCreated() override;
  void OnWillRender(engine::Camera& camera) override;
  void OnLateFrame() override;
  void OnDestroyed() override;

 private:
  struct Drawn {
    engine::Ref<engine::Renderer> renderer;
    engine::Ref<engine::Material> before;
    std::unique_ptr<engine::Material> material;
  };
  void Replace(engine::Renderer& renderer, const engine::Shader& additive);

  engine::Ref<engine::ui::Panel> panel_;
  Clip clip_;
  std::vector<Drawn> drawn_;
  bool hasRenderer_ = false;
};

}  // namespace interface
