#include "engine/ui/input/Toggle.h"

#include "engine/Guard.h"

namespace engine::ui {

void Toggle::Describe(TypeBuilder<Toggle>& type) {
  using Self = Toggle;
  type.Name("Engine.UI.Toggle").Base<Component>();
  type.Fields<&Self::group, &Self::optionCanBeNone, &Self::activeSprite, &Self::startsActive>();
  type.Property("value", &Self::IsOn, &Self::SetOn).Properties<&Self::group>();
  type.Methods<&Self::Set, &Self::OnClick>();
  type.StaticProperty("current", &Self::GetCurrent).StaticMethod("GetActiveToggle", &Self::GetActive);
}

Toggle* Toggle::GetActive(int32_t group) {
  for (Toggle* toggle : Get()) {
    if (toggle->on_ && toggle->group == group) return toggle;
  }
  return nullptr;
}

void Toggle::OnStarted() {
  const bool on = started_ ? on_ : startsActive;
  started_ = true;
  if (on) startsActive = false;
  on_ = !on;
  Set(on, true);
}

void Toggle::OnClick() {
  if (IsActiveAndEnabled() && (!on_ || group == 0 || optionCanBeNone)) SetOn(!on_);
}

void Toggle::Set(bool on, bool notify) {
  if (!started_ && !IsActiveAndEnabled()) startsActive = on;
  if (on_ == on) return;
  if (on && group != 0) {
    std::vector<Ref<Toggle>> others;
    for (Toggle* toggle : Get()) {
      if (toggle != this && toggle->group == group && toggle->on_) others.emplace_back(toggle);
    }
    for (const Ref<Toggle>& toggle : others) {
      if (toggle) toggle->Apply(false, notify);
    }
  }
  Apply(on, notify);
}

void Toggle::Apply(bool on, bool notify) {
  if (on_ == on) return;
  on_ = on;
  if (activeSprite) activeSprite->SetAlpha(on ? 1.0f : 0.0f);
  if (!notify) return;
  const Ref<Toggle> before = std::exchange(current_, Ref<Toggle>(this));
  Guard(*this, [this] { onChange(); });
  current_ = before;
}

}  // namespace engine::ui
