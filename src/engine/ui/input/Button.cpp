#include "engine/ui/input/Button.h"

#include "engine/stage/physics/EngineCollider.h"
#include "engine/ui/tween/Tweens.h"

namespace engine::ui {
namespace {

Color Times(Color a, Color b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

}  // namespace

void Button::Call::Describe(TypeBuilder<Call>& type) {
  type.Name("Engine.UI.Button.Call").Field("target", &Call::target).Field("method", &Call::method);
}

void Button::Describe(TypeBuilder<Button>& type) {
  using Self = Button;
  Registry::Add<Call>();
  type.Name("Engine.UI.Button").Base<Component>().Field("calls", &Self::calls);
  type.Field("tweenTarget", &Self::tweenTarget).Field("hover", &Self::hover).Field("pressed", &Self::pressed);
  type.Field("disabledColor", &Self::disabledColor).Field("duration", &Self::duration);
  type.Property("isEnabled", &Self::IsUsable, &Self::SetUsable);
  type.Method("OnClick", &Self::OnClick).Method("OnPress", &Self::OnPress).Method("OnHover", &Self::OnHover);
}

void Button::SetUsable(bool usable) {
  for (EngineCollider* collider : GetSceneObject().GetComponents<EngineCollider>())
    collider->SetEnabled(usable);
  SetEnabled(usable);
}

void Button::OnClick() {
  if (!IsActiveAndEnabled()) return;
  onClick();
  for (const Call& call : std::vector(calls)) {
    if (call.target) call.target->SendMessage(call.method);
  }
}

void Button::OnPress(bool is_pressed) {
  is_pressed_ = is_pressed;
  if (IsActiveAndEnabled()) Show(false);
}

void Button::OnHover(bool is_hovered) {
  is_hovered_ = is_hovered;
  if (IsActiveAndEnabled()) Show(false);
}

void Button::OnDisabled() {
  is_pressed_ = is_hovered_ = false;
  if (GetSceneObject().IsAlive()) Show(true);
}

void Button::Show(bool at_once) {
  SceneObject& target = tweenTarget ? *tweenTarget : GetSceneObject();
  Widget* const widget = target.GetComponent<Widget>();
  if (!widget) return;
  if (!has_normal_) {
    has_normal_ = true;
    normal_ = widget->GetColor();
  }
  const Color color = !IsEnabled()  ? Times(normal_, disabledColor)
                      : is_pressed_ ? Times(normal_, pressed)
                      : is_hovered_ ? Times(normal_, hover)
                                    : normal_;
  if (widget->GetColor() == color && !target.GetComponent<TweenColor>()) return;
  if (!at_once && duration > 0) {
    TweenColor::Begin(target, duration, color).ignoreTimeScale = true;
    return;
  }
  if (TweenColor* running = target.GetComponent<TweenColor>()) running->SetEnabled(false);
  widget->SetColor(color);
}

}  // namespace engine::ui
