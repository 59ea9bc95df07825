/*
 * Puts a material with the bubble texture on the icon's sprite and passes the liquid state and
 * height to its shader. The sprite's rendering calls `UpdateMaterial`, so changes to the public
 * fields show without any further call.
 */
#include "interface/hud/sprites/UISkillEffect.h"

#include "engine/SceneObject.h"
#include "engine/base/Log.h"

namespace interface {

void UISkillEffect::Describe(engine::TypeBuilder<UISkillEffect>& type) {
  using Self = UISkillEffect;
  type.Base<Component>().Fields<&Self::isLiquid, &Self::hight, &Self::bubbleTex, &Self::shader>();
}

void UISkillEffect::OnCreated() {
  if (!GetComponent<engine::ui::Widget>()) return engine::Log::Error("Have no UIWidget");
  if (!GetComponent<engine::ui::Sprite>()) return engine::Log::Error("Have no sprite");
  engine::ui::Sprite* const sprite = SpriteMaterial::FindSprite(*this, shader);
  if (!sprite) return;
  mat_ = SpriteMaterial::Make(*sprite, shader);
  mat_->SetTexture("_BubbleTex", bubbleTex.Get());
  SpriteMaterial::WriteRectangle(*sprite, *mat_);
  sprite->SetMaterial(mat_.get());
  Listen(sprite->onRender, &UISkillEffect::UpdateMaterial);
}

void UISkillEffect::OnDestroyed() {
  auto* const sprite = GetComponent<engine::ui::Sprite>();
  // Detach the material before freeing it, unless the sprite has another one by now.
  if (sprite && mat_ && sprite->GetMaterial() == mat_.get()) sprite->SetMaterial(nullptr);
  mat_.reset();
}

void UISkillEffect::UpdateMaterial(engine::Material& material) {
  // `isLiquidPre_` starts as false and `isLiquid` as true, so with the defaults the first
  // rendering writes both values.
  if (isLiquid == isLiquidPre_ && hight == hightPre_) return;
  isLiquidPre_ = isLiquid;
  hightPre_ = hight;
  material.SetFloat("_IsLiquid", isLiquid ? 1 : 0);
  material.SetFloat("_Hight", hight);
}

}  // namespace interface
