#include "interface/widgets/ToggleButton.h"

#include "engine/SceneObject.h"

namespace interface {

void ToggleButton::Describe(engine::TypeBuilder<ToggleButton>& type) {
  using Self = ToggleButton;
  type.Base<engine::Component>();
  type.Fields<&Self::_checkedColor, &Self::_group>();
  type.Property("Checked", &Self::GetChecked, &Self::SetChecked);
  type.Methods<&Self::OnPointerClick>().Method("OnClick", &Self::OnPointerClick);
}

void ToggleButton::OnStarted() {
  image_ = GetComponent<engine::ui::Widget>();
  if (image_) originalColor_ = image_->GetColor();
  if (checked_) ShowColor();
  if (_group) _group->RegisterToggle(*this);
}

void ToggleButton::SetChecked(bool checked) {
  if (checked_ == checked) return;
  checked_ = checked;
  ShowColor();
  CheckedChanged(this);
}

void ToggleButton::ShowColor() {
  if (image_) image_->SetColor(checked_ ? _checkedColor : originalColor_);
}

void ToggleButtonGroup::Describe(engine::TypeBuilder<ToggleButtonGroup>& type) {
  type.Base<engine::Component>();
}

void ToggleButtonGroup::RegisterToggle(ToggleButton& toggle) {
  toggles_.emplace_back(&toggle);
  Listen(toggle.CheckedChanged, &ToggleButtonGroup::OnCheckedChanged);
}

void ToggleButtonGroup::OnCheckedChanged(ToggleButton* changed) {
  if (!changed->GetChecked()) return;
  for (const auto& toggle : std::vector(toggles_)) {
    if (toggle && !(toggle == changed)) toggle->SetChecked(false);
  }
}

}  // namespace interface
