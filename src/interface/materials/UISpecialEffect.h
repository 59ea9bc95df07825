// Draws an effect directly in front of a widget or directly behind it, at whatever depth the widget is drawn.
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

  // Lets the effect be drawn directly after or before `refUI`, see `depthMode`. With `preview` this changes
  // the materials themselves, which other objects may use too; otherwise it changes copies.
  void UpdateQueue(bool preview);

  void OnCreated() override;
  void OnWillRender(engine::Camera& camera) override;

 private:
  std::vector<engine::Ref<engine::Renderer>> renderers_;
  int32_t targetQueue_ = 0;
};

}  // namespace interface
