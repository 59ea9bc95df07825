#include "engine/ui/input/InputField.h"

#include "engine/Service.h"
#include "engine/World.h"
#include "engine/ui/input/PlanePoint.h"

namespace engine::ui {
namespace {

constexpr double kRepeatDelay = 0.4, kRepeatPeriod = 0.05;  // for a key that is held, in seconds

// Characters are code points, of one to four bytes.
bool BeginsCharacter(char byte) {
  return (byte & 0xc0) != 0x80;
}

size_t CharacterAfter(std::string_view text, size_t at) {
  if (at < text.size()) ++at;
  while (at < text.size() && !BeginsCharacter(text[at])) ++at;
  return at;
}

size_t CharacterBefore(std::string_view text, size_t at) {
  if (at > 0) --at;
  while (at > 0 && !BeginsCharacter(text[at])) --at;
  return at;
}

int64_t CountCharacters(std::string_view text) {
  return std::ranges::count_if(text, BeginsCharacter);
}

}  // namespace

void InputField::Describe(TypeBuilder<InputField>& type) {
  using Self = InputField;
  type.In("Engine.UI")
      .Base<Component>()
      .Fields<&Self::label, &Self::inputType, &Self::characterLimit, &Self::value_, &Self::defaultText_>();
  type.Property("value", &Self::GetValue, &Self::SetValue);
  type.Property("defaultText", &Self::GetDefaultText, &Self::SetDefaultText);
  type.Properties<&Self::characterLimit>().Property("isSelected", &Self::IsSelected);
  type.Methods<&Self::OnSelect, &Self::OnPress, &Self::OnKey, &Self::OnSubmit>();
}

void DescribeType(TypeBuilder<InputField::InputType>& type) {
  type.In("Engine.UI.InputField");
}

void InputField::SetValue(const std::string& value) {
  if (value == value_) return;
  value_.clear();
  caret_ = 0;
  Type(value);
  Changed();
}

void InputField::SetDefaultText(std::string text) {
  defaultText_ = std::move(text);
  Show();
}

// ---- Typing

void InputField::OnSelect(bool selected) {
  if (!selected) TakeText();
  if (selected_ == selected || (selected && !IsActiveAndEnabled())) return;
  selected_ = selected;
  Service<Input>().wantsText = selected;
  caret_ = value_.size();
  repeated_ = Key::None;
  Show();
}

void InputField::OnPress(bool pressed) {
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  if (!pressed || !selected_ || !pointer || !label || value_.empty()) return;
  const auto point = PointOnPlane(*pointer, label->GetTransform());
  if (!point) return;
  // During typing the label's text contains the caret. Show the text without it, so that it doesn't shift the
  // characters behind it.
  label->SetText(GetShown().substr(first_));
  const size_t found = first_ + label->FindCharacter(*point);
  // A password shows one byte, "*", for each character. A character of the value may have more bytes.
  caret_ = inputType == InputType::Standard ? std::min(found, value_.size()) : 0;
  for (size_t i = 0; inputType == InputType::Password && i < found; ++i)
    caret_ = CharacterAfter(value_, caret_);
  Show();
}

void InputField::Deselect() {
  if (!selected_) return;
  OnSelect(false);
  // Deselect the field in Pointers too, so that a touch can select it again later.
  Pointers& pointers = Service<Pointers>();
  if (pointers.GetSelected() == &GetSceneObject()) pointers.Select(nullptr);
}

void InputField::OnFrame() {
  TakeText();
  if (!selected_) return;
  const Input& input = Service<Input>();
  // The player has hidden the keyboard.
  if (!input.wantsText) return Deselect();
  RepeatKey(input);
}

// Adds the text typed in this frame. Call it before anything that ends the typing: keyboards report the last
// word together with their end.
void InputField::TakeText() {
  if (!selected_ || !IsActiveAndEnabled()) return;
  const std::string text = Service<Input>().TakeText(), before = value_;
  Type(text);
  if (value_ != before) Changed();
}

void InputField::Type(std::string_view text) {
  for (size_t at = 0; at < text.size();) {
    const size_t end = CharacterAfter(text, at);
    const std::string_view character = text.substr(at, end - at);
    at = end;
    if (static_cast<unsigned char>(character[0]) < ' ' || character[0] == '\x7f') continue;
    if (characterLimit > 0 && CountCharacters(value_) >= characterLimit) return;
    value_.insert(caret_, character);
    caret_ += character.size();
  }
}

void InputField::OnKey(Key key) {
  if (!selected_) return;
  if (key == Key::Escape) return Service<Pointers>().Select(nullptr);
  repeated_ = key;
  repeatsAt_ = Service<World>().GetTime().realNow + kRepeatDelay;
  Edit(key);
}

void InputField::RepeatKey(const Input& input) {
  if (repeated_ == Key::None) return;
  if (!input.IsHeld(repeated_)) {
    repeated_ = Key::None;
  } else if (Service<World>().GetTime().realNow >= repeatsAt_) {
    repeatsAt_ += kRepeatPeriod;
    Edit(repeated_);
  }
}

void InputField::Edit(Key key) {
  const size_t before = CharacterBefore(value_, caret_), after = CharacterAfter(value_, caret_);
  if (key == Key::Left || key == Key::Right) {
    caret_ = key == Key::Left ? before : after;
    return Show();
  }
  const bool back = key == Key::Backspace;
  if ((!back && key != Key::Delete) || (back ? before : after) == caret_) return;
  const size_t from = back ? before : caret_;
  value_.erase(from, (back ? caret_ : after) - from);
  caret_ = from;
  Changed();
}

void InputField::OnSubmit() {
  TakeText();
  if (IsActiveAndEnabled()) onSubmit();
}

void InputField::Changed() {
  first_ = 0;
  Show();
  onChange();
}

std::string InputField::GetShown() const {
  return inputType == InputType::Password ? std::string(ToShown(value_.size()), '*') : value_;
}

size_t InputField::ToShown(size_t at) const {
  if (inputType == InputType::Standard) return at;
  return static_cast<size_t>(CountCharacters(std::string_view(value_).substr(0, at)));
}

void InputField::Show() {
  if (!label) return;
  const bool typed = selected_ || !value_.empty();
  // Typed text must not be read as markup.
  label->SetMarkup(!typed);
  if (selected_) return ShowAround(GetShown(), ToShown(caret_));
  first_ = 0;
  label->SetText(typed ? GetShown() : defaultText_);
}

// Shows the text with the caret. Leaves out characters at the start if the caret would not be visible.
void InputField::ShowAround(const std::string& text, size_t caret) {
  const auto fits = [&](size_t first) {
    label->SetText(text.substr(first, caret - first) + '|' + text.substr(caret));
    return label->Shows(caret - first);
  };
  first_ = std::min(first_, caret);
  if (fits(first_)) return;
  size_t hidden = first_;
  first_ = caret;
  for (size_t next; (next = CharacterAfter(text, hidden)) < first_;) {
    size_t middle = (hidden + first_) / 2;
    while (!BeginsCharacter(text[middle])) --middle;
    middle = std::max(middle, next);
    (fits(middle) ? first_ : hidden) = middle;
  }
  fits(first_);
}

}  // namespace engine::ui
