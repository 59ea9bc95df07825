// A button that stays checked and shows it by its colour, and a group in which at most one is checked.
#pragma once

#include "engine/ui/Widget.h"

namespace interface {

class ToggleButtonGroup;

class ToggleButton final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ToggleButton>& type);
  using ToggleEvent = engine::Event<ToggleButton*>;

  engine::Color _checkedColor;
  engine::Ref<ToggleButtonGroup> _group;
  ToggleEvent CheckedChanged;

  bool GetChecked() const { return checked_; }
  void SetChecked(bool checked);
  void OnPointerClick() { SetChecked(!checked_); }
  void OnStarted() override;

 private:
  void ShowColor();
  engine::Ref<engine::ui::Widget> image_;
  engine::Color originalColor_;
  bool checked_ = false;
};

// Keeps one button of the group checked.
class ToggleButtonGroup final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ToggleButtonGroup>& type);
  void RegisterToggle(ToggleButton& toggle);

 private:
  void OnCheckedChanged(ToggleButton* changed);
  std::vector<engine::Ref<ToggleButton>> toggles_;
};

}  // namespace interface
