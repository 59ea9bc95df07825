/*
 * Forwards a cooldown's fill amount and text to the sprite or label beside the widget, which is
 * looked up at each call; without it the value is dropped.
 */
#include "interface/controls/SkillWidgets.h"

#include "core/SceneOperations.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace interface {

void SpriteFill::SetFillAmount(float amount) {
  if (auto* const sprite = GetComponent<engine::ui::Sprite>()) sprite->SetFillAmount(amount);
}

void LabelText::SetText(const std::string& text) {
  if (auto* const label = GetComponent<engine::ui::Label>()) label->SetText(text);
}

void AddSkillWidgets(engine::SceneObject& button) {
  // `GetOrAddComponent` keeps a repeated call from adding a second widget.
  if (auto* const mask = CommonExtern::FindChild(&button, "CDMask")) mask->GetOrAddComponent<SpriteFill>();
  if (auto* const text = CommonExtern::FindChild(&button, "CDText")) text->GetOrAddComponent<LabelText>();
}

}  // namespace interface
