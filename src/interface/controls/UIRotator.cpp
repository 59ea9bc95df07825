/*
 * Drags add up in `accumulation_`; each late frame passes a share of it, scaled per axis, to
 * `onRotate`, and a new press drops the rest.
 */
#include "interface/controls/UIRotator.h"

namespace interface {

using engine::Vector2;

void UIRotator::Describe(engine::TypeBuilder<UIRotator>& type) {
  using Self = UIRotator;
  type.Base<Component>().Fields<&Self::rotationFactor, &Self::stepFactor, &Self::minStep>();
  type.Properties<&Self::onRotate>().Methods<&Self::Stop, &Self::OnPress, &Self::OnDrag>();
}

void UIRotator::OnPress(bool pressed) {
  if (pressed) Stop();
}

void UIRotator::OnLateFrame() {
  if (!onRotate || accumulation_ == Vector2()) return;
  // A remainder of 10 gives steps of 2, 1.6, 1.28; without a whole last step it would shrink
  // without ending.
  const bool last = accumulation_.SquaredLength() <= minStep * minStep;
  const Vector2 step = last ? accumulation_ : accumulation_ * stepFactor;
  accumulation_ = accumulation_ - step;
  const auto rotate = onRotate;
  rotate({step.x * rotationFactor.x, step.y * rotationFactor.y});
}

}  // namespace interface
