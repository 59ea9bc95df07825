/*
 * Clicks, the "Checked" property and the group all change a button through SetChecked, which
 * stores the state, shows the colour and then raises CheckedChanged. The group listens to that
 * event on its registered buttons and answers by calling SetChecked on the others.
 */
#include "interface/widgets/ToggleButton.h"

#include "engine/SceneObject.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/input/NormalColor.h"

namespace interface {

void ToggleButton::Describe(engine::TypeBuilder<ToggleButton>& type) {
  using Self = ToggleButton;
  type.Base<engine::Component>();
  type.Fields<&Self::_checkedColor, &Self::_group, &Self::originalColor_, &Self::shownColor_>();
  type.Property("Checked", &Self::GetChecked, &Self::SetChecked);
  type.Methods<&Self::OnPointerClick>().Method("OnClick", &Self::OnPointerClick);
}

void ToggleButton::OnStarted() {
  image_ = GetComponent<engine::ui::Widget>();
  ShowColor();
  if (_group) _group->RegisterToggle(*this);
}

void ToggleButton::SetChecked(bool checked) {
  if (checked_ == checked) return;
  checked_ = checked;
  ShowColor();
  CheckedChanged(this);
}

void ToggleButton::ShowColor() {
  // SetChecked can run before OnStarted has found the widget; OnStarted then shows the colour for
  // the state reached by that time.
  if (!image_) return;
  // A Button on the object gives the widget shades that aren't its own colour.
  if (!originalColor_ || !GetComponent<engine::ui::Button>())
    engine::ui::UpdateNormalColor(*image_, shownColor_, originalColor_);
  shownColor_ = checked_ ? _checkedColor : *originalColor_;
  image_->SetColor(*shownColor_);
}

void ToggleButtonGroup::Describe(engine::TypeBuilder<ToggleButtonGroup>& type) {
  type.Base<engine::Component>();
}

void ToggleButtonGroup::RegisterToggle(ToggleButton& toggle) {
  toggles_.emplace_back(&toggle);
  Listen(toggle.CheckedChanged, &ToggleButtonGroup::OnCheckedChanged);
}

void ToggleButtonGroup::OnCheckedChanged(ToggleButton* changed) {
  // The buttons unchecked by the loop below raise the event too, and those calls end here.
  // Unchecking the last checked button is therefore allowed and leaves none checked.
  if (!changed->GetChecked()) return;
  // Loops over a copy, because a listener could register another button meanwhile and make
  // `toggles_` reallocate.
  for (const auto& toggle : std::vector(toggles_)) {
    if (toggle && !(toggle == changed)) toggle->SetChecked(false);
  }
}

}  // namespace interface
