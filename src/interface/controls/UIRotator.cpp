#include "interface/controls/UIRotator.h"

using engine::Vector2;

void UIRotator::Describe(engine::TypeBuilder<UIRotator>& type) {
  using Self = UIRotator;
  type.Name("UIRotator").Base<Component>().Field("rotationFactor", &Self::rotationFactor);
  type.Field("stepFactor", &Self::stepFactor).Field("minStep", &Self::minStep);
  type.Property("onRotate", &Self::onRotate).Method("Stop", &Self::Stop);
  type.Method("OnPress", &Self::OnPress).Method("OnDrag", &Self::OnDrag);
}

void UIRotator::OnPress(bool pressed) {
  if (pressed) Stop();
}

void UIRotator::OnLateFrame() {
  if (!onRotate || accumulation == Vector2()) return;
  const bool last = accumulation.SquaredLength() <= minStep * minStep;
  const Vector2 step = last ? accumulation : accumulation * stepFactor;
  accumulation = accumulation - step;
  const auto rotate = onRotate;
  rotate({step.x * rotationFactor.x, step.y * rotationFactor.y});
}
