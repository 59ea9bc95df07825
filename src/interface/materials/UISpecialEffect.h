// Draws an effect directly in front of a widget or behind it, whatever depth the panels give the widget.
#pragma once

#include "engine/scene/rendering/RenderHooks.h"
#include "engine/scene/rendering/Renderer.h"
#include "engine/ui/Widget.h"

namespace interface {

class UISpecialEffect final : public engine::Component, public engine::RenderWatcher {
 public:
  enum class DepthMode : int32_t { InFrontOfUI, InBackOfUI };
  static void Describe(engine::TypeBuilder<UISpecialEffect>& type);

  engine::Ref<engine::ui::Widget> refUI;
  DepthMode depthMode = DepthMode::InFrontOfUI;

  // `preview` changes the materials that other objects use too, instead of making copies.
  void UpdateQueue(bool preview);

  void OnCreated() override;
  void OnWillRender(engine::Camera& camera) override;

 private:
  std::vector<engine::Ref<engine::Renderer>> renderers_;
  int32_t targetQueue_ = 0;
};

}  // namespace interface
