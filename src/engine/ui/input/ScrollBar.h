// A bar that shows which part of the content is in view, and scrolls the content.
#pragma once

#include "engine/ui/input/Slider.h"

namespace engine::ui {

class ScrollBar final : public Slider {
 public:
  static void Describe(TypeBuilder<ScrollBar>& type);
  // How much of the content is in view, from 0 to 1. The foreground covers the same part of the track.
  float GetBarSize() const { return size_; }
  void SetBarSize(float size);

 private:
  void Show() override;
  void Grab(float place) override;
  void MoveTo(float place) override;

  float size_ = 1;
  float grabbed_ = 0;  // from the foreground's start to the finger that drags it, as a fraction of the track
};

}  // namespace engine::ui
