#include "engine/ui/input/Toggle.h"

#include "engine/Guard.h"

namespace engine::ui {

void Toggle::Describe(TypeBuilder<Toggle>& type) {
  using Self = Toggle;
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::group, &Self::optionCanBeNone, &Self::activeSprite, &Self::startsActive>();
  type.Property("value", &Self::IsOn, &Self::SetOn).Properties<&Self::group>();
  type.Methods<&Self::Set, &Self::OnClick>();
  type.StaticProperty("current", &Self::GetCurrent).StaticMethod("GetActiveToggle", &Self::GetActive);
}

Toggle* Toggle::GetActive(int32_t group) {
  for (Toggle* toggle : Get()) {
    if (toggle->on_ && toggle->group == group && toggle->IsAlive()) return toggle;
  }
  return nullptr;
}

// While a toggle is disabled, another one of its group may be switched on. When the toggle is enabled again,
// only the one that was switched on last stays on.
void Toggle::OnEnabled() {
  Join(*this);
  if (!on_ || !started_) return;
  for (const Ref<Toggle>& other : OthersOn()) {
    if (!other) continue;
    Toggle& older = other->choiceOrder_ > choiceOrder_ ? *this : *other;
    older.Set(false, true);
  }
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

std::vector<Ref<Toggle>> Toggle::OthersOn() const {
  std::vector<Ref<Toggle>> others;
  for (Toggle* toggle : Get()) {
    const bool on = toggle->started_ ? toggle->on_ : toggle->on_ || toggle->startsActive;
    const bool meets = toggle != this && group != 0 && toggle->group == group;
    if (meets && on && toggle->IsAlive()) others.emplace_back(toggle);
  }
  return others;
}

void Toggle::Set(bool on, bool notify) {
  if (!started_) startsActive = on;
  if (on_ == on) return;
  // Switch all toggles before the first listener runs, as a listener may switch them again.
  const std::vector<Ref<Toggle>> others = on ? OthersOn() : std::vector<Ref<Toggle>>();
  for (const Ref<Toggle>& other : others) other->Show(false);
  Show(on);
  if (!notify) return;
  for (const Ref<Toggle>& other : others) {
    // Toggles that haven't started call their listeners in their first frame.
    if (other && other->started_) other->Notify();
  }
  Notify();
}

void Toggle::Show(bool on) {
  static int64_t last = 0;
  on_ = on;
  if (on) choiceOrder_ = ++last;
  if (!started_) startsActive = on;
  if (!activeSprite) return;
  activeSprite->SetAlpha(on ? 1.0f : 0.0f);
  // The toggle's own widget must take the touch that switches the toggle on again.
  if (&activeSprite->GetSceneObject() == &GetSceneObject()) activeSprite->touchableWhenInvisible = true;
}

void Toggle::Notify() {
  const Ref<Toggle> before = std::exchange(current_, Ref<Toggle>(this));
  Guard(*this, [this] { onChange(); });
  current_ = before;
}

}  // namespace engine::ui
