/*
 * Turns pointer messages into a widget's tint and clicks into calls. Press and hover messages
 * record a flag and then call Show, which derives one colour from the flags and the enabled state.
 * Show lets UpdateNormalColor compare the widget with shownColor_ first, so shownColor_ may be
 * overwritten only after that call.
 */
#include "engine/ui/input/Button.h"

#include "engine/scene/physics/EngineCollider.h"
#include "engine/ui/input/NormalColor.h"
#include "engine/ui/tween/Tweens.h"

namespace engine::ui {
void Button::Call::Describe(TypeBuilder<Call>& type) {
  type.In("Engine.UI.Button").Fields<&Call::target, &Call::method>();
}

void Button::Describe(TypeBuilder<Button>& type) {
  using Self = Button;
  Registry::Add<Call>();
  type.In("Engine.UI")
      .Base<Component>()
      .Fields<&Self::calls, &Self::tweenTarget, &Self::hover, &Self::pressed, &Self::disabledColor,
              &Self::duration, &Self::normalColor_, &Self::shownColor_>();
  type.Property("isEnabled", &Self::IsUsable, &Self::SetUsable);
  type.Methods<&Self::OnClick, &Self::OnPress, &Self::OnHover>();
}

void Button::SetUsable(bool usable) {
  for (EngineCollider* collider : GetSceneObject().GetComponents<EngineCollider>())
    collider->SetEnabled(usable);
  SetEnabled(usable);
}

void Button::OnClick() {
  if (!IsActiveAndEnabled()) return;
  onClick();
  // Iterates over a copy, because a called method may change `calls` while the loop runs.
  for (const Call& call : std::vector(calls)) {
    if (call.target) call.target->SendMessage(call.method);
  }
}

void Button::OnPress(bool isPressed) {
  isPressed_ = isPressed;
  if (IsActiveAndEnabled()) Show(false);
}

void Button::OnHover(bool isHovered) {
  isHovered_ = isHovered;
  if (IsActiveAndEnabled()) Show(false);
}

void Button::OnDisabled() {
  // Without this reset the button would still look pressed or hovered when it is enabled again.
  isPressed_ = isHovered_ = false;
  if (GetSceneObject().IsAlive()) Show(true);
}

void Button::Show(bool atOnce) {
  SceneObject& target = tweenTarget ? *tweenTarget : GetSceneObject();
  Widget* const widget = target.GetComponent<Widget>();
  if (!widget) return;
  UpdateNormalColor(*widget, shownColor_, normalColor_);
  const Color normal = *normalColor_;
  // Disabled wins over pressed, and pressed over hovered. With a normal red of 0.5, the default
  // `pressed` gives 0.5 * 0.72 = 0.36.
  const Color color = !IsEnabled() ? normal * disabledColor
                      : isPressed_ ? normal * pressed
                      : isHovered_ ? normal * hover
                                   : normal;
  shownColor_ = color;
  // A TweenColor may still move the widget away from a colour that matches now, so only a widget
  // without one is left alone.
  if (widget->GetColor() == color && !target.GetComponent<TweenColor>()) return;
  if (!atOnce && duration > 0) {
    auto& tween = TweenColor::Begin(target, duration, color);
    tween.ignoreTimeScale = true;
    tween.Yield();
    return;
  }
  // Stop the tween first, or it could overwrite the colour set below.
  if (TweenColor* running = target.GetComponent<TweenColor>()) running->SetEnabled(false);
  widget->SetColor(color);
}

}  // namespace engine::ui
