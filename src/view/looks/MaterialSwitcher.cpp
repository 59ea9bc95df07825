/*
 * Puts the same list of materials on each mesh renderer it finds and keeps the earlier ones in
 * `originMats_` for the way back.
 */
#include "view/looks/MaterialSwitcher.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "view/looks/RendererHolder.h"

namespace battle {

void MaterialSwitcher::Describe(engine::TypeBuilder<MaterialSwitcher>& type) {
  type.Base<Component>().Fields<&MaterialSwitcher::materials>();
  type.Methods<&MaterialSwitcher::Toggle>();
  type.Method("TurnOn", [](MaterialSwitcher& self) { self.Toggle(true); });
  type.Method("TurnOff", [](MaterialSwitcher& self) { self.Toggle(false); });
}

void MaterialSwitcher::Toggle(bool turnOn) {
  // Held until the method returns. Without it, the materials read below could be the temporary
  // copies of a look, which end with that look.
  const auto uncovered = RendererHolder::Uncover(GetSceneObject());
  if (!turnOn) {
    for (const Origin& origin : std::exchange(originMats_, {})) {
      if (origin.renderer) origin.renderer->SetMaterials(origin.materials);
    }
    return;
  }
  for (auto* const renderer : GetSceneObject().GetComponentsInChildren<engine::MeshRenderer>(true)) {
    const auto known =
        std::ranges::find_if(originMats_, [&](const Origin& origin) { return origin.renderer == renderer; });
    // Only the first record counts: a second `Toggle(true)` would otherwise store the replacements
    // as the originals.
    if (known == originMats_.end()) originMats_.push_back({renderer, renderer->GetSharedMaterials()});
    renderer->SetMaterials(materials);
  }
}

}  // namespace battle
