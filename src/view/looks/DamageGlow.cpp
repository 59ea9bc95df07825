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
    for (const auto& material : renderer->GetMaterials()) {
      if (!material || !material->HasProperty(kGlowColor)) continue;
      lit_.push_back({material, material->GetColor(kGlowColor)});
      material->SetColor(kGlowColor, color);
    }
  }
}

void DamageGlow::OnFrame() {
  if (lit_.empty()) return;
  left_ -= engine::World::Get().GetTime().delta;
  if (left_ <= 0) End();
}

void DamageGlow::End() {
  for (const Lit& lit : std::exchange(lit_, {})) {
    if (lit.material) lit.material->SetColor(kGlowColor, lit.before);
  }
}

}  // namespace battle
