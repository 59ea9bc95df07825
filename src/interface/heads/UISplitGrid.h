// Lines over a bar, one for every so many points, drawn by a tiled sprite that is as much wider as there are
// cells, and squeezed to its first width.
#pragma once

#include "engine/ui/Sprite.h"

namespace interface {

class UISplitGrid final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UISplitGrid>& type);

  void SetPerGridValue(int32_t newValue, int32_t maxValue);
  void OnMaxValueChanged(int32_t maxValue);

  void OnCreated() override { Setup(); }

 private:
  // Also on a widget that nobody has seen yet.
  void Setup();

  bool ready_ = false;
  int32_t perGridValue_ = 0;
  engine::Ref<engine::ui::Sprite> targetSprite_;
  int32_t initSpriteWidth_ = 0;
  engine::Vector3 initSpriteScale_;
};

}  // namespace interface
