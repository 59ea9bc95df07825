// Clips particles at the edges of their panel.
#pragma once

#include "engine/scene/rendering/RenderHooks.h"
#include "engine/scene/rendering/Renderer.h"
#include "engine/ui/Panel.h"

namespace interface {

class UIParticle final : public engine::Component, public engine::RenderWatcher {
 public:
  // Values for the shader. `range` is offset and scale: they convert a position in the world to one in the
  // panel, where the centre is 0 and the edges are -1 and 1. `sharpness` tells how abruptly particles end at
  // the edges.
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
  };
  void Replace(engine::Renderer& renderer, const engine::Shader& additive);

  engine::Ref<engine::ui::Panel> panel_;
  Clip clip_;
  std::vector<Drawn> drawn_;
  bool hasRenderer_ = false;
};

}  // namespace interface
