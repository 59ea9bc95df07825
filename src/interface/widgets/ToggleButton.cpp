#include "interface/widgets/ToggleButton.h"

#include "engine/SceneObject.h"

void ToggleButton::Describe(engine::TypeBuilder<ToggleButton>& type) {
  using Self = ToggleButton;
  type.Name("ToggleButton").Base<engine::Component>();
  type.Field("_checkedColor", &Self::_checkedColor).Field("_group", &Self::_group);
  type.Property("Checked", &Self::GetChecked, &Self::SetChecked);
  type.Method("OnPointerClick", &Self::OnPointerClick).Method("OnClick", &Self::OnPointerClick);
}

void ToggleButton::OnStarted() {
  _image = GetComponent<engine::ui::Widget>();
  if (_image) _originalColor = _image->GetColor();
  if (_checked) ShowColor();
  if (_group) _group->RegisterToggle(*this);
}

void ToggleButton::SetChecked(bool checked) {
  if (_checked == checked) return;
  _checked = checked;
  ShowColor();
  CheckedChanged(this);
}

void ToggleButton::ShowColor() {
  if (_image) _image->SetColor(_checked ? _checkedColor : _originalColor);
}

void ToggleButtonGroup::Describe(engine::TypeBuilder<ToggleButtonGroup>& type) {
  type.Name("ToggleButtonGroup").Base<engine::Component>();
}

void ToggleButtonGroup::RegisterToggle(ToggleButton& toggle) {
  _toggles.emplace_back(&toggle);
  Listen(toggle.CheckedChanged, &ToggleButtonGroup::OnCheckedChanged);
}

void ToggleButtonGroup::OnCheckedChanged(ToggleButton* changed) {
  if (!changed->GetChecked()) return;
  for (const auto& toggle : std::vector(_toggles)) {
    if (toggle && !(toggle == changed)) toggle->SetChecked(false);
  }
}
