/*
 * Gives the sprite its own copy of the material it is drawn with, and controls greyness and a
 * moving light through it. Each frame first checks whether the sprite shows another picture, which
 * rebuilds everything, then sends changed values to the shader, and last lets `UpdateFlow` switch
 * between sweep and pause. A switch made there therefore reaches the shader in the next frame.
 */
#include "interface/hud/sprites/UIEffect.h"

#include <cmath>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/toolkit/UIUtils.h"

namespace interface {

using engine::Log;
using engine::ui::Sprite;

void UIEffect::Describe(engine::TypeBuilder<UIEffect>& type) {
  using Self = UIEffect;
  type.Base<Component>()
      .Fields<&Self::overrideGlobalSetting, &Self::timeInteval, &Self::flowTimes, &Self::speedX,
              &Self::speedY, &Self::isGray_, &Self::isFlow_>();
  type.Property(
      "isGray", [](Self& self) { return self.isGray(); }, [](Self& self, bool value) { self.isGray(value); });
  type.Property(
      "isFlow", [](Self& self) { return self.isFlow(); }, [](Self& self, bool value) { self.isFlow(value); });
  type.Methods<&Self::FlowStart, &Self::FlowEnd>();
}

float UIEffect::NowSeconds() {
  return static_cast<float>(engine::Service<engine::World>().GetTime().now);
}

// ---- Material

Sprite* UIEffect::FindSprite() const {
  const std::string path = UIUtils::GetFullPath(GetSceneObject(), std::numeric_limits<int32_t>::max());
  auto* const sprite = GetComponent<Sprite>();
  if (!GetComponent<engine::ui::Widget>()) {
    Log::Error("{0}: Have no UIWidget", path);
  } else if (!sprite) {
    Log::Error("{0}: Have no sprite", path);
  } else if (!sprite->GetAtlas()) {
    Log::Error("{0}: [{1}] have no atlas", path, sprite->GetSpriteName());
  } else if (!sprite->GetEntry()) {
    Log::Error("{0}: [{1}] have no atlasSprite", path, sprite->GetSpriteName());
  } else {
    return sprite;
  }
  return nullptr;
}

void UIEffect::Setup() {
  // The sprite and its name are stored before any check can fail, so that `OnFrame` notices a
  // later change of picture and tries again.
  sprite_ = GetComponent<Sprite>();
  if (sprite_) spriteNamePre_ = sprite_->GetSpriteName();
  Sprite* const sprite = FindSprite();
  if (!sprite) return;
  if (!sprite->GetAtlas()->GetTexture())
    return Log::Error("{0}: [{1}]'s Atlas have no mainTexture", GetSceneObject().GetName(), spriteNamePre_);
  // Works on a copy, so the values written later don't affect others that use the same material.
  mat_ = sprite->GetDrawnMaterial().Copy();
  mat_->SetTexture("_MainTex", sprite->GetAtlas()->GetTexture());
  sprite->SetMaterial(mat_.get());
  SpriteMaterial::WriteRectangle(*sprite, *mat_);
  if (!overrideGlobalSetting && UIGlobalSettings::Instance) {
    const auto& settings = UIGlobalSettings::Instance->uiOptions.uiEffectSetting;
    timeInteval = settings.timeInteval;
    flowTimes = settings.flowTimes;
  }
}

void UIEffect::OnDestroyed() {
  auto* const sprite = GetComponent<Sprite>();
  if (sprite && mat_ && sprite->GetMaterial() == mat_.get()) sprite->SetMaterial(nullptr);
  mat_.reset();
}

// Makes a new material when the sprite shows another picture, which may be in another atlas.
void UIEffect::ReplaceSprite() {
  // With `isFlowPre_` cleared, `UpdateFlow` sees a wanted flow as newly switched on and starts it
  // again on the new material.
  isFlowPre_ = isActiveFlow_ = isFlowUpdate_ = false;
  timeStart_ = 0;
  shown_ = {};
  // Take the material off the sprite before freeing it.
  if (mat_) sprite_->SetMaterial(nullptr);
  mat_.reset();
  Setup();
}

// ---- Flowing light

void UIEffect::FlowStart() {
  timeStart_ = NowSeconds();
  isActiveFlow_ = isFlowUpdate_ = true;
}

void UIEffect::OnEnabled() {
  if (!mat_ || !isFlowUpdate_) return;
  FlowStart();
  shown_ = {};  // sends the new start time to the shader even if the light was crossing the sprite before
  UpdateMaterial();
}

void UIEffect::OnFrame() {
  if (!sprite_) return;
  if (sprite_->GetSpriteName() != spriteNamePre_) ReplaceSprite();
  if (!mat_) return;
  UpdateMaterial();
  UpdateFlow();
}

void UIEffect::UpdateMaterial() {
  // `flowTimes` and `timeInteval` are not sent themselves, but a change of either also renews
  // `_TimeStart`.
  const Look wanted{speedX, speedY, isGray_, isActiveFlow_, flowTimes, timeInteval};
  if (wanted == shown_) return;
  shown_ = wanted;
  mat_->SetFloat("_SpeedX", speedX);
  mat_->SetFloat("_SpeedY", speedY);
  mat_->SetFloat("_IsGray", isGray_ ? 1 : 0);
  mat_->SetFloat("_IsFLow", isActiveFlow_ ? 1 : 0);
  mat_->SetFloat("_TimeStart", static_cast<float>(engine::Service<engine::World>().GetTime().sinceSceneLoad));
}

void UIEffect::UpdateFlow() {
  // Reacts to the change of `isFlow_`, not to its value, so `FlowStart` doesn't restart the light
  // in every frame.
  if (isFlow_ != isFlowPre_) {
    isFlowPre_ = isFlow_;
    if (!isFlow_) return FlowEnd();
    FlowStart();
  }
  // After a call of `FlowEnd` from outside, the light stays off until `isFlow_` goes off and on
  // again or `FlowStart` is called.
  if (!isFlow_ || !isFlowUpdate_) return;
  // One crossing takes 1 / |speedX| seconds. At -0.4 that is 2.5 seconds, so two crossings last 5
  // seconds before the pause begins.
  const float sweep = std::abs(1 / speedX) * static_cast<float>(flowTimes);
  if (NowSeconds() - timeStart_ <= (isActiveFlow_ ? sweep : timeInteval)) return;
  isActiveFlow_ = !isActiveFlow_;
  timeStart_ = NowSeconds();
}

}  // namespace interface
