/*
 * Makes the particles below a panel end at the panel's clip region. `OnCreated` gives each
 * textured particle renderer a material with the additive shader and notes the old one in
 * `drawn_`. `Refresh` then converts the panel's region into shader values and writes them to all
 * noted renderers, and `OnDestroyed` puts the old materials back.
 */
#include "interface/hud/sprites/UIParticle.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"
#include "engine/scene/rendering/ParticleSystem.h"

namespace interface {

using engine::Log;
using engine::Material;

namespace {

constexpr const char* kAdditive = "Custom/QJ/Particles/UIAdditive";
constexpr const char* kOutline = "Custom/QJ/FlowOutLineEffect";

}  // namespace

void UIParticle::Describe(engine::TypeBuilder<UIParticle>& type) {
  type.Base<Component>().Base<engine::RenderWatcher>();
  type.Fields<&UIParticle::brightPow>().Methods<&UIParticle::Refresh>();
}

void UIParticle::OnCreated() {
  panel_ = GetSceneObject().GetComponentInParent<engine::ui::Panel>(true);
  if (!panel_) return Log::Error("No panel is found in parent for UIPartical");
  const engine::Shader* const additive = engine::Shader::Find(kAdditive);
  if (!additive) return Log::Error("Can't find Custom/QJ/Particles/UIAdditive.shader!");
  // Decides which callback refreshes: without a renderer on this object, `OnLateFrame` does it.
  hasRenderer_ = GetComponent<engine::Renderer>() != nullptr;
  for (auto* const particles : GetSceneObject().GetComponentsInChildren<engine::ParticleSystem>(true))
    Replace(*particles, *additive);
}

void UIParticle::Replace(engine::Renderer& renderer, const engine::Shader& additive) {
  Material* const before = renderer.GetSharedMaterial();
  engine::Texture* const texture = before ? before->GetTexture("_MainTex") : nullptr;
  // Renderers without a texture are not noted, so they are neither clipped nor restored.
  if (!texture) return;
  // Noted before the shader test, because outline materials keep their shader but still need the
  // clip values.
  drawn_.push_back({&renderer, before});
  if (before->GetShaderName().find(kOutline) != std::string::npos) return;
  const auto material = Material::Make(&additive);
  material->SetTexture("_MainTex", texture);
  renderer.SetMaterial(material.get());
  renderer.GetMaterial();  // makes the renderer's own copy, as `material` ends here
}

void UIParticle::OnDestroyed() {
  for (const Drawn& drawn : drawn_)
    if (drawn.renderer) drawn.renderer->SetMaterial(drawn.before.Get());
  drawn_.clear();
}

void UIParticle::OnWillRender(engine::Camera&) {
  Refresh();
}

void UIParticle::OnLateFrame() {
  if (!hasRenderer_) Refresh();
}

void UIParticle::Clip::Take(const engine::ui::Panel& panel) {
  const engine::Vector4 region = panel.GetFinalClipRegion();
  const float halfWidth = region.z / 2, halfHeight = region.w / 2;
  const engine::Vector2 softness = panel.GetClipSoftness();
  // Without softness the earlier sharpness stays, at first 1000. Half a width of 200 with a
  // softness of 20 gives 10.
  if (softness.x > 0) sharpness.x = halfWidth / softness.x;
  if (softness.y > 0) sharpness.y = halfHeight / softness.y;
  const engine::Vector3 place = panel.GetTransform().GetPosition();
  const float scale = panel.GetTransform().GetLossyScale().x;
  // Keeps the last range instead of dividing by zero.
  if (halfWidth <= 0 || halfHeight <= 0 || scale == 0) return;
  // With a region centred at 100, 400 wide, and a panel at world 0 scaled by 0.01, the x offset is
  // -0.5 and the x scale 0.5. The right edge lies at world 3, and 3 * 0.5 - 0.5 = 1.
  range = {-region.x / halfWidth - place.x / scale / halfWidth,
           -region.y / halfHeight - place.y / scale / halfHeight, 1 / halfWidth / scale,
           1 / halfHeight / scale};
}

void UIParticle::Refresh() {
  if (!panel_ || drawn_.empty() || !panel_->IsClipping()) return;
  clip_.Take(*panel_);
  for (const Drawn& drawn : drawn_) {
    // Change what is drawn: other components may have replaced the material since.
    Material* const material = drawn.renderer ? drawn.renderer->GetMaterial() : nullptr;
    if (!material) continue;
    material->SetVector("_ClipRange0", clip_.range);
    material->SetVector("_ClipArgs0", {clip_.sharpness.x, clip_.sharpness.y, 0, 1});
    material->SetFloat("_BrightPow", brightPow);
  }
}

}  // namespace interface
