// A bar with a second one behind it, which sinks slowly after a fall.
#pragma once

#include "engine/ui/input/ProgressBar.h"

namespace interface {

class UIAnimatedSlider final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAnimatedSlider>& type);
  engine::Ref<engine::ui::ProgressBar> shandow;
  float shandowAnimSpeed = 0.01f;  // a frame

  float GetValue() const;
  void SetValue(float value);

  // Full, unless it got a value before it was first shown.
  void OnCreated() override {
    if (!hasValue_) SetValue(1);
  }
  void OnFrame() override;

 private:
  engine::ui::ProgressBar* GetSlider() const { return GetComponent<engine::ui::ProgressBar>(); }
  bool hasValue_ = false;
};

}  // namespace interface
