/*
 * Tells the engine's type builder which fields each action of an animation has, and which actions
 * make up a step.
 */
#include "interface/tweens/TweenRecords.h"

namespace interface {

using engine::TypeBuilder;

void TweenRecords::Position::Describe(TypeBuilder<Position>& type) {
  using Self = Position;
  type.In("UITweenerEx")
      .Fields<&Self::enable, &Self::relative, &Self::x, &Self::y, &Self::duration, &Self::delay>();
}

void TweenRecords::Rotation::Describe(TypeBuilder<Rotation>& type) {
  using Self = Rotation;
  type.In("UITweenerEx")
      .Fields<&Self::enable, &Self::relative, &Self::x, &Self::y, &Self::z, &Self::duration, &Self::delay>();
}

void TweenRecords::Scale::Describe(TypeBuilder<Scale>& type) {
  using Self = Scale;
  // There is no z here, as `PlayTweenScaling` sets its target to 1.
  type.In("UITweenerEx")
      .Fields<&Self::enable, &Self::relative, &Self::x, &Self::y, &Self::duration, &Self::delay>();
}

void TweenRecords::Alpha::Describe(TypeBuilder<Alpha>& type) {
  using Self = Alpha;
  // `from` and `to` are plain numbers, so they cannot be left empty to keep the present value.
  type.In("UITweenerEx").Fields<&Self::enable, &Self::from, &Self::to, &Self::duration, &Self::delay>();
}

void TweenRecords::WidgetSize::Describe(TypeBuilder<WidgetSize>& type) {
  using Self = WidgetSize;
  // An empty `w` or `h` starts no tween for that side; with both empty the action ends at once.
  type.In("UITweenerEx").Fields<&Self::enable, &Self::w, &Self::h, &Self::duration, &Self::delay>();
}

void TweenRecords::CloseAction::Describe(TypeBuilder<CloseAction>& type) {
  using Self = CloseAction;
  type.In("UITweenerEx").Fields<&Self::enable, &Self::target, &Self::delay>();
}

void TweenRecords::EventAction::Describe(TypeBuilder<EventAction>& type) {
  using Self = EventAction;
  // `delay` is listed apart from the fields in use, as `PlayEventTween` takes no delay.
  type.In("UITweenerEx").Fields<&Self::enable, &Self::eventName>().InertFields<&Self::delay>();
}

void TweenStep::Describe(TypeBuilder<TweenStep>& type) {
  using Self = TweenStep;
  // The registered name differs from the C++ name, so renaming the struct does not change it.
  type.Name("UITweenerSequence.Tween")
      .Fields<&Self::method, &Self::position, &Self::rotation, &Self::scaling, &Self::alpha, &Self::close,
              &Self::size, &Self::eventAction>();
}

}  // namespace interface
