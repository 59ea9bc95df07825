/*
 * Gives the sprite a material of its own and keeps the rates and colours of health and shield in
 * it. `OnCreated` builds the material and subscribes to the sprite's rendering; from then on
 * `UpdateMaterial` writes to the shader, but only when a public field differs from what was last
 * shown.
 */
#include "interface/hud/sprites/HpBar.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace interface {

using engine::Material;

void HpBar::Describe(engine::TypeBuilder<HpBar>& type) {
  using Self = HpBar;
  type.Base<Component>()
      .Fields<&Self::hpRate, &Self::sheildRate, &Self::shader, &Self::hpTex, &Self::sheildTex, &Self::hpCol,
              &Self::sheildCol>();
}

void HpBar::OnCreated() {
  engine::ui::Sprite* const sprite = SpriteMaterial::FindSprite(*this, shader);
  if (!sprite) return;
  if (!hpTex || !sheildTex)
    return engine::Log::Error("[{0}] have no HpTexture or SheildTex", sprite->GetSpriteName());
  auto material = SpriteMaterial::Make(*sprite, shader);
  material->SetTexture("_HpTex", hpTex.Get());
  material->SetTexture("_ShieldTex", sheildTex.Get());
  // Leaving here drops the new material before the sprite has seen it.
  if (!SpriteMaterial::WriteRectangle(*sprite, *material)) return;
  mat_ = std::move(material);
  sprite->SetMaterial(mat_.get());
  Listen(sprite->onRender, &HpBar::UpdateMaterial);
}

void HpBar::OnDestroyed() {
  auto* const sprite = GetComponent<engine::ui::Sprite>();
  // The sprite must let go of the material before it is freed, but a material set by someone else
  // stays.
  if (sprite && mat_ && sprite->GetMaterial() == mat_.get()) sprite->SetMaterial(nullptr);
  mat_.reset();
}

HpBar::Rates HpBar::GetHpSheildRate() {
  const float sum = hpRate + sheildRate;
  if (sum == 0) {
    engine::Log::Info("Have no hp and shield!");
    return {0, 0, isOver_};
  }
  isOver_ = sum > 1;
  // Health 0.8 with shield 0.4 makes 1.2, so health shrinks to 0.67 and the shield's value becomes
  // 1.
  return isOver_ ? Rates{hpRate / sum, 1, true} : Rates{hpRate, sheildRate, false};
}

void HpBar::UpdateMaterial(Material& material) {
  const Shown wanted{hpRate, sheildRate, hpCol, sheildCol};
  if (wanted == shown_) return;
  shown_ = wanted;
  const Rates rates = GetHpSheildRate();
  material.SetFloat("_Hp", rates.hp);
  material.SetFloat("_Shield", rates.shield);
  material.SetColor("_ShieldCol", sheildCol);
  material.SetColor("_HpCol", hpCol);
  material.SetFloat("_IsOver", rates.isOver ? 1 : 0);
}

}  // namespace interface
