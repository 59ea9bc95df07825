/*
 * The lifecycle callbacks in the header each pass their own moment to ResetIf, which writes
 * `alpha` only if that moment equals `mode` and a panel exists.
 */
#include "interface/widgets/ResetPanelAlpha.h"

#include "engine/SceneObject.h"

namespace interface {

void ResetPanelAlpha::Describe(engine::TypeBuilder<ResetPanelAlpha>& type) {
  using Self = ResetPanelAlpha;
  type.Base<engine::Component>().Fields<&Self::mode, &Self::alpha>().Methods<&Self::OnEnabled>();
}

void ResetPanelAlpha::ResetIf(ResetMode moment) {
  auto* const panel = mode == moment ? GetComponent<engine::ui::Panel>() : nullptr;
  if (panel) panel->SetAlpha(alpha);
}

}  // namespace interface
