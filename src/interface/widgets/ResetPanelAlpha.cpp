#include "interface/widgets/ResetPanelAlpha.h"

#include "engine/SceneObject.h"

void ResetPanelAlpha::Describe(engine::TypeBuilder<ResetPanelAlpha>& type) {
  using Self = ResetPanelAlpha;
  type.Name("ResetPanelAlpha")
      .Base<engine::Component>()
      .Fields<&Self::mode, &Self::alpha>()
      .Methods<&Self::OnEnabled>();
}

void DescribeType(engine::TypeBuilder<ResetPanelAlpha::ResetMode>& type) {
  using enum ResetPanelAlpha::ResetMode;
  type.Name("ResetPanelAlpha.ResetMode").Enumerator("ResetOnCreated", ResetOnCreated);
  type.Enumerator("ResetOnShown", ResetOnShown).Enumerator("ResetOnStart", ResetOnStart);
}

void ResetPanelAlpha::ResetIf(ResetMode moment) {
  auto* const panel = mode == moment ? GetComponent<engine::ui::Panel>() : nullptr;
  if (panel) panel->SetAlpha(alpha);
}
