/*
 * Subscribes to the toggle on its own object and, at each change, gives the colliders in
 * `activate` the toggle's state and those in `deactivate` the opposite.
 */
#include "interface/widgets/UIToggledCollider.h"

#include "engine/SceneObject.h"
#include "engine/ui/input/Toggle.h"

namespace interface {

void UIToggledCollider::Describe(engine::TypeBuilder<UIToggledCollider>& type) {
  using Self = UIToggledCollider;
  type.Base<engine::Component>();
  type.Fields<&Self::activate, &Self::deactivate>();
  type.Methods<&Self::Toggle>();
}

void UIToggledCollider::OnCreated() {
  if (auto* const toggle = GetComponent<engine::ui::Toggle>())
    Listen(toggle->onChange, &UIToggledCollider::Toggle);
}

void UIToggledCollider::Toggle() {
  // The state comes from the toggle that GetCurrent reports; without one, or while this component
  // is disabled, the colliders stay as they are.
  const auto* const current = engine::ui::Toggle::GetCurrent();
  if (!IsEnabled() || !current) return;
  const bool on = current->IsOn();
  for (const auto& collider : activate) {
    if (collider) collider->SetEnabled(on);
  }
  for (const auto& collider : deactivate) {
    if (collider) collider->SetEnabled(!on);
  }
}

}  // namespace interface
