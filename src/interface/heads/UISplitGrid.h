// Draws lines over a bar, one per `perGridValue_` points: a tiled sprite is made wider by the number of
// cells, then scaled back to the bar's width.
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
  // Also called before the widget was ever active.
  void Setup();

  bool ready_ = false;
  int32_t perGridValue_ = 0;
  engine::Ref<engine::ui::Sprite> targetSprite_;
  int32_t initSpriteWidth_ = 0;
  engine::Vector3 initSpriteScale_;
};

}  // namespace interface
