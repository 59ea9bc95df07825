// Widgets with which `battle::SkillCD` shows a skill's cooldown: a filled sprite and a label.
#pragma once

#include "lockstep/states/SkillCD.h"

namespace interface {

// Shows a cooldown by filling a part of the sprite on the same object.
class SpriteFill final : public battle::FillWidget {
 public:
  static void Describe(engine::TypeBuilder<SpriteFill>& type) { type.Base<FillWidget>(); }
  void SetFillAmount(float amount) override;
};

// Shows the remaining seconds of a cooldown in the label on the same object.
class LabelText final : public battle::TextWidget {
 public:
  static void Describe(engine::TypeBuilder<LabelText>& type) { type.Base<TextWidget>(); }
  void SetText(const std::string& text) override;
};

// Adds `SpriteFill` to a button's part "CDMask" and `LabelText` to its part "CDText", if the button has them.
void AddSkillWidgets(engine::SceneObject& button);

}  // namespace interface
