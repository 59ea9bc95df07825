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
  // The widget's colour while unchecked, and the colour that was set last. `Describe` lists these members, so
  // that copies of a checked button have them too.
  std::optional<engine::Color> originalColor_;
  std::optional<engine::Color> shownColor_;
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
