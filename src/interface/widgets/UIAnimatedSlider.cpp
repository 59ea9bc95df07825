/*
 * The value itself lives in the object's ProgressBar. SetValue moves that bar at once and lifts
 * `shandow` along with a rise; after a fall, OnFrame lowers `shandow` step by step.
 */
#include "interface/widgets/UIAnimatedSlider.h"

#include "engine/SceneObject.h"

namespace interface {

void UIAnimatedSlider::Describe(engine::TypeBuilder<UIAnimatedSlider>& type) {
  using Self = UIAnimatedSlider;
  type.Base<engine::Component>().Fields<&Self::shandow, &Self::shandowAnimSpeed>();
  type.Property("value", &Self::GetValue, &Self::SetValue);
}

float UIAnimatedSlider::GetValue() const {
  const auto* const slider = GetSlider();
  return slider ? slider->GetValue() : 0;
}

void UIAnimatedSlider::SetValue(float value) {
  // Set even if the bar is missing or unchanged, so that OnCreated doesn't replace the caller's
  // value with 1.
  hasValue_ = true;
  auto* const slider = GetSlider();
  if (!slider || slider->GetValue() == value) return;
  slider->SetValue(value);
  if (shandow && value > shandow->GetValue()) shandow->SetValue(value);
}

void UIAnimatedSlider::OnFrame() {
  const auto* const slider = GetSlider();
  if (!slider || !shandow || shandow->GetValue() <= slider->GetValue()) return;
  // With the bar at 0.5 and `shandow` at 0.505, a step of 0.01 would pass below it; max stops at
  // 0.5.
  shandow->SetValue(std::max(slider->GetValue(), shandow->GetValue() - shandowAnimSpeed));
}

}  // namespace interface
