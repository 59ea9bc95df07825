// A button that a click checks or unchecks; its colour shows which. In a group, at most one button is
// checked.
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

// When one button of the group is checked, unchecks all others.
class ToggleButtonGroup final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ToggleButtonGroup>& type);
  void RegisterToggle(ToggleButton& toggle);

 private:
  void OnCheckedChanged(ToggleButton* changed);
  std::vector<engine::Ref<ToggleButton>> toggles_;
};

}  // namespace interface
