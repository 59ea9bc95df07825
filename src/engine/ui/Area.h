// A widget that draws nothing: a place for a collider, or something to which others are anchored.
#pragma once

#include "engine/ui/Widget.h"

namespace engine::ui {

class Area final : public Widget {
 public:
  static void Describe(TypeBuilder<Area>& type) { type.In("Engine.UI").Base<Widget>(); }
};

}  // namespace engine::ui
