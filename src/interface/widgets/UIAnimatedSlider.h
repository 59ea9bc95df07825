// A bar with a second bar behind it. When the value falls, the second bar follows slowly.
#pragma once

#include "engine/ui/input/ProgressBar.h"

namespace interface {

class UIAnimatedSlider final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<UIAnimatedSlider>& type);
  engine::Ref<engine::ui::ProgressBar> shandow;
  float shandowAnimSpeed = 0.01f;  // how much the second bar moves per frame; the whole bar is 1

  float GetValue() const;
  void SetValue(float value);

  // Shows a full bar if no value has been set yet.
  void OnCreated() override {
    if (!hasValue_) SetValue(1);
  }
  void OnFrame() override;

 private:
  engine::ui::ProgressBar* GetSlider() const { return GetComponent<engine::ui::ProgressBar>(); }
  bool hasValue_ = false;
};

}  // namespace interface
