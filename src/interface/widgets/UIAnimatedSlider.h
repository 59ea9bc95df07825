// A bar with a second one behind it, which follows slowly when the value falls.
#pragma once

#include "engine/ui/input/ProgressBar.h"

namespace interface {

class UIAnimatedSlider final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAnimatedSlider>& type);
  engine::Ref<engine::ui::ProgressBar> shandow;
  float shandowAnimSpeed = 0.01f;  // change per frame

  float GetValue() const;
  void SetValue(float value);

  // Shows a full bar unless a value was set before.
  void OnCreated() override {
    if (!hasValue_) SetValue(1);
  }
  void OnFrame() override;

 private:
  engine::ui::ProgressBar* GetSlider() const { return GetComponent<engine::ui::ProgressBar>(); }
  bool hasValue_ = false;
};

}  // namespace interface
