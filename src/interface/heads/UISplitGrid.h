// Divides a bar by lines, one per `perGridValue_` points. For this a tiled sprite is made as many times wider
// as the bar has cells, and then scaled down to the bar's width.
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
  // Reads the sprite and the settings. Later calls do nothing.
  void Setup();

  bool ready_ = false;
  int32_t perGridValue_ = 0;
  engine::Ref<engine::ui::Sprite> targetSprite_;
  int32_t initSpriteWidth_ = 0;
  engine::Vector3 initSpriteScale_;
};

}  // namespace interface
