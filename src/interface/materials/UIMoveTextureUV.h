// Scrolls a picture continuously inside its widget.
#pragma once

#include "engine/ui/Picture.h"

namespace interface {

class UIMoveTextureUV final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIMoveTextureUV>& type);
  engine::Ref<engine::ui::Picture> moveTex;
  float offset_x = 0;
  float offset_y = 0;
  float moveX = 0;  // speed in widths of the picture per second; `moveY` in heights
  float moveY = 0;
  void OnFrame() override;
};

}  // namespace interface
