#include "view/looks/DamageGlow.h"

#include "engine/World.h"

namespace battle {
namespace {

constexpr const char* kGlowColor = "_GlowColor";

}  // namespace

void DamageGlow::Begin(engine::Color color, float seconds) {
  left_ = seconds;
  if (!lit_.empty()) return;
  for (engine::Renderer* const renderer : GetSceneObject().GetComponentsInChildren<engine::Renderer>()) {
    const auto& materials = renderer->GetMaterials();
    for (size_t i = 0; i < materials.size(); ++i) {
      engine::Material* const material = materials[i].Get();
      if (!material || !material->HasProperty(kGlowColor)) continue;
      // A rider who was hit just before getting on glows already, as does one who has just got off. That
      // colour isn't the material's own.
      if (material->GetColor(kGlowColor) == color) continue;
      lit_.push_back({renderer, i, material, color, material->GetColor(kGlowColor)});
      material->SetColor(kGlowColor, color);
    }
  }
}

void DamageGlow::OnFrame() {
  if (lit_.empty()) return;
  left_ -= engine::Service<engine::World>().GetTime().delta;
  if (left_ <= 0) End();
}

void DamageGlow::End() {
  for (const Lit& lit : std::exchange(lit_, {})) {
    if (lit.material) lit.material->SetColor(kGlowColor, lit.before);
    // If the renderer got another material during the glow, that material has copied the glow's colour. Reset
    // it, too.
    if (!lit.renderer || lit.index >= lit.renderer->GetSharedMaterials().size()) continue;
    engine::Material* const worn = lit.renderer->GetSharedMaterials()[lit.index].Get();
    if (worn && worn->HasProperty(kGlowColor) && worn->GetColor(kGlowColor) == lit.color)
      worn->SetColor(kGlowColor, lit.before);
  }
}

}  // namespace battle
