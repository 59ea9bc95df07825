/*
 * Connects the fraction of a Tweener with real properties: each class reads its property with
 * GetValue and writes it with SetValue, and Apply writes a mix of `from` and `to`. Begin takes the
 * current value as `from`, so a tween that is begun again while running goes on from where it
 * stands. Tweens that find no widget or panel to change read a default and write nothing.
 * TweenColor also remembers its last step, to notice changes by others.
 */
#include "engine/ui/tween/Tweens.h"

#include "engine/ui/Panel.h"

namespace engine::ui {
namespace {

Widget* TweenedWidget(const Component& tween) {
  return tween.GetSceneObject().GetComponentInChildren<Widget>(true);
}

int32_t MixPixels(int32_t from, int32_t to, float part) {
  // The difference is taken in double, as it can exceed int32_t. Halves round towards `to`: from
  // 100 to 103 at 0.5, 1.5 becomes 2 and gives 102.
  return from + static_cast<int32_t>(std::lround((static_cast<double>(to) - from) * part));
}

}  // namespace

void TweenPosition::Describe(TypeBuilder<TweenPosition>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
Vector3 TweenPosition::GetValue() const {
  return GetTransform().GetLocalPosition();
}
void TweenPosition::SetValue(Vector3 position) {
  GetTransform().SetLocalPosition(position);
}

void TweenRotation::Describe(TypeBuilder<TweenRotation>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
Vector3 TweenRotation::GetValue() const {
  return GetTransform().GetLocalEulerAngles();
}
void TweenRotation::SetValue(Vector3 degrees) {
  GetTransform().SetLocalEulerAngles(degrees);
}

void TweenScale::Describe(TypeBuilder<TweenScale>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
Vector3 TweenScale::GetValue() const {
  return GetTransform().GetLocalScale();
}
void TweenScale::SetValue(Vector3 scale) {
  GetTransform().SetLocalScale(scale);
}

void TweenAlpha::Describe(TypeBuilder<TweenAlpha>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
float TweenAlpha::GetValue() const {
  // Must choose as SetValue does, or Begin would take its start from something that the tween
  // doesn't change.
  if (const Panel* panel = GetComponent<Panel>()) return panel->GetAlpha();
  const Widget* const widget = TweenedWidget(*this);
  return widget ? widget->GetAlpha() : 1;
}
void TweenAlpha::SetValue(float alpha) {
  if (Panel* panel = GetComponent<Panel>()) {
    panel->SetAlpha(alpha);
  } else if (Widget* widget = TweenedWidget(*this)) {
    widget->SetAlpha(alpha);
  }
}

bool TweenAlpha::IsFading(const Widget& widget) const {
  return IsActiveAndEnabled() && !GetComponent<Panel>() && TweenedWidget(*this) == &widget;
}

void TweenColor::Describe(TypeBuilder<TweenColor>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
Color TweenColor::GetValue() const {
  const Widget* const widget = TweenedWidget(*this);
  return widget ? widget->GetColor() : Color();
}
void TweenColor::SetValue(Color color) {
  if (Widget* widget = TweenedWidget(*this)) widget->SetColor(color);
}
void TweenColor::Apply(float part) {
  if (applied_) {
    // `applied_` is set only after Yield. A colour that differs from the last step came from
    // somebody else, so the tween stops without writing over it.
    const Color now = GetValue();
    if (now.r != applied_->r || now.g != applied_->g || now.b != applied_->b) return SetEnabled(false);
    lostAlpha_ |= now.a != applied_->a;
    // With equal ends the alpha stands still while the colour goes on: if 0.8 is set during a fade
    // from 1 to 0, it stays 0.8. The former ends are lost until `from` and `to` are set anew.
    if (lostAlpha_) from.a = to.a = now.a;
  }
  const Color color{Mix(from.r, to.r, part), Mix(from.g, to.g, part), Mix(from.b, to.b, part),
                    Mix(from.a, to.a, part)};
  // Stays empty for tweens that don't yield, which thus overwrite changes by others.
  if (applied_) applied_ = color;
  SetValue(color);
}

void TweenWidth::Describe(TypeBuilder<TweenWidth>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
int32_t TweenWidth::GetValue() const {
  // Looks at the object alone, while the alpha and colour tweens also search below it.
  const Widget* const widget = GetComponent<Widget>();
  return widget ? widget->GetWidth() : 0;
}
void TweenWidth::SetValue(int32_t width) {
  if (Widget* widget = GetComponent<Widget>()) widget->SetWidth(width);
}
void TweenWidth::Apply(float part) {
  SetValue(MixPixels(from, to, part));
}

void TweenHeight::Describe(TypeBuilder<TweenHeight>& type) {
  type.In("Engine.UI").Base<Tweener>();
  DescribeValues(type);
}
int32_t TweenHeight::GetValue() const {
  const Widget* const widget = GetComponent<Widget>();
  return widget ? widget->GetHeight() : 0;
}
void TweenHeight::SetValue(int32_t height) {
  if (Widget* widget = GetComponent<Widget>()) widget->SetHeight(height);
}
void TweenHeight::Apply(float part) {
  // Exact at both ends: `part` 0 adds nothing to `from`, and 1 adds the full difference.
  SetValue(MixPixels(from, to, part));
}

}  // namespace engine::ui
