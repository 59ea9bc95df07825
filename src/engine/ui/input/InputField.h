// A line of text that is typed while its object is selected.
#pragma once

#include "engine/Input.h"
#include "engine/ui/Label.h"

namespace engine::ui {

class InputField final : public Component {
 public:
  enum class InputType : int32_t { Standard, Password };
  static void Describe(TypeBuilder<InputField>& type);

  Ref<Label> label;  // shows the text
  InputType inputType = InputType::Standard;
  int32_t characterLimit = 0;  // 0 for none

  const std::string& GetValue() const { return value_; }
  void SetValue(const std::string& value);
  // Shown while there is no text.
  const std::string& GetDefaultText() const { return defaultText_; }
  void SetDefaultText(std::string text);
  bool IsSelected() const { return selected_; }

  Event<> onChange;
  Event<> onSubmit;

  void OnSelect(bool selected);
  void OnPress(bool pressed);
  void OnKey(Key key);
  void OnSubmit();

  void OnEnabled() override { Show(); }
  void OnFrame() override;
  void OnDisabled() override { Deselect(); }

 private:
  void Deselect();
  void TakeText();
  void Type(std::string_view text);
  void Edit(Key key);
  void RepeatKey(const Input& input);
  void Changed();
  void Show();
  void ShowAround(const std::string& text, size_t caret);
  // `GetShown` returns the value as the label shows it; for a password that is one "*" for each character.
  // `ToShown` converts a byte offset in the value to one in that text.
  std::string GetShown() const;
  size_t ToShown(size_t at) const;

  std::string value_;
  std::string defaultText_;
  bool selected_ = false;
  size_t caret_ = 0;  // byte of the text before which the caret stands
  size_t first_ = 0;  // first byte of the shown text that is visible in the label during typing
  Key repeated_ = Key::None;
  double repeatsAt_ = 0;
};
void DescribeType(TypeBuilder<InputField::InputType>& type);

}  // namespace engine::ui
