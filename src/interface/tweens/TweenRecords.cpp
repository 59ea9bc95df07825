#include "interface/tweens/TweenRecords.h"

using engine::TypeBuilder;

void TweenRecords::Position::Describe(TypeBuilder<Position>& type) {
  type.Name("UITweenerEx.Position").Field("enable", &Position::enable).Field("relative", &Position::relative);
  type.Field("x", &Position::x).Field("y", &Position::y);
  type.Field("duration", &Position::duration).Field("delay", &Position::delay);
}

void TweenRecords::Rotation::Describe(TypeBuilder<Rotation>& type) {
  type.Name("UITweenerEx.Rotation").Field("enable", &Rotation::enable).Field("relative", &Rotation::relative);
  type.Field("x", &Rotation::x).Field("y", &Rotation::y).Field("z", &Rotation::z);
  type.Field("duration", &Rotation::duration).Field("delay", &Rotation::delay);
}

void TweenRecords::Scale::Describe(TypeBuilder<Scale>& type) {
  type.Name("UITweenerEx.Scale").Field("enable", &Scale::enable).Field("relative", &Scale::relative);
  type.Field("x", &Scale::x).Field("y", &Scale::y);
  type.Field("duration", &Scale::duration).Field("delay", &Scale::delay);
}

void TweenRecords::Alpha::Describe(TypeBuilder<Alpha>& type) {
  type.Name("UITweenerEx.Alpha").Field("enable", &Alpha::enable).Field("from", &Alpha::from);
  type.Field("to", &Alpha::to).Field("duration", &Alpha::duration).Field("delay", &Alpha::delay);
}

void TweenRecords::WidgetSize::Describe(TypeBuilder<WidgetSize>& type) {
  type.Name("UITweenerEx.WidgetSize").Field("enable", &WidgetSize::enable).Field("w", &WidgetSize::w);
  type.Field("h", &WidgetSize::h).Field("duration", &WidgetSize::duration).Field("delay", &WidgetSize::delay);
}

void TweenRecords::CloseAction::Describe(TypeBuilder<CloseAction>& type) {
  type.Name("UITweenerEx.CloseAction").Field("enable", &CloseAction::enable);
  type.Field("target", &CloseAction::target).Field("delay", &CloseAction::delay);
}

void TweenRecords::EventAction::Describe(TypeBuilder<EventAction>& type) {
  type.Name("UITweenerEx.EventAction").Field("enable", &EventAction::enable);
  type.Field("eventName", &EventAction::eventName).Field("delay", &EventAction::delay);
}

void TweenStep::Describe(TypeBuilder<TweenStep>& type) {
  using Self = TweenStep;
  type.Name("UITweenerSequence.Tween").Field("method", &Self::method).Field("position", &Self::position);
  type.Field("rotation", &Self::rotation).Field("scaling", &Self::scaling).Field("alpha", &Self::alpha);
  type.Field("close", &Self::close).Field("size", &Self::size).Field("eventAction", &Self::eventAction);
}
