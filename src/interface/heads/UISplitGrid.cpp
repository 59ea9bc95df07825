/*
 * Widens a tiled sprite and shrinks its object by the same factor, so that the pattern repeats
 * more often.
 */
#include "interface/heads/UISplitGrid.h"

#include "engine/SceneObject.h"
#include "interface/heads/BarValues.h"
#include "interface/settings/UIGlobalSettings.h"

namespace interface {

void UISplitGrid::Describe(engine::TypeBuilder<UISplitGrid>& type) {
  type.Base<Component>();
}

void UISplitGrid::Setup() {
  if (std::exchange(ready_, true)) return;
  const auto* const settings = UIGlobalSettings::Instance.Get();
  perGridValue_ = settings ? settings->uiOptions.commonBattleUISetting.hpValuePerGrid : 100;
  targetSprite_ = GetComponent<engine::ui::Sprite>();
  if (!targetSprite_) return;
  initSpriteWidth_ = targetSprite_->GetWidth();
  initSpriteScale_ = GetTransform().GetLocalScale();
}

void UISplitGrid::SetPerGridValue(int32_t newValue, int32_t maxValue) {
  Setup();
  // An unchanged cell size ends here, even if `maxValue` is new; a new maximum must go through
  // `OnMaxValueChanged`.
  if (newValue == perGridValue_) return;
  perGridValue_ = newValue;
  OnMaxValueChanged(maxValue);
}

void UISplitGrid::OnMaxValueChanged(int32_t maxValue) {
  Setup();
  if (!targetSprite_) return;
  const float stretch = heads::GetGridStretch(maxValue, perGridValue_);
  targetSprite_->SetWidth(engine::TruncateTo<int32_t>(stretch * static_cast<float>(initSpriteWidth_)));
  // With a stretch of 4, a sprite 100 wide becomes 400 wide and gets an x scale of 0.25.
  GetTransform().SetLocalScale({1 / stretch, initSpriteScale_.y, initSpriteScale_.z});
}

}  // namespace interface
