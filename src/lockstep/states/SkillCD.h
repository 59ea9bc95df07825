// Shows a skill's cooldown on its button: a mask that opens, and the seconds left.
#pragma once

#include "engine/SceneObject.h"
#include "lockstep/states/CooldownStatus.h"

namespace battle {

// Base classes of the interface's widgets, with only the functions that SkillCD needs.
class FillWidget : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FillWidget>& type) { type.Base<Component>(); }
  virtual void SetFillAmount(float amount) = 0;
};
class TextWidget : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<TextWidget>& type) { type.Base<Component>(); }
  virtual void SetText(const std::string& text) = 0;
};

class SkillCD {
 public:
  using LFloat = Lockstep::Math::LFloat;

  LFloat cdTime;            // seconds left, as displayed
  SkillCooldown skillData;  // skill of the button; `skillID` is 0 without one

  // Any child object of the button may be missing.
  void Init(engine::SceneObject& target);
  // Call every frame with the local player's cooldowns; null without a player.
  void UpdateSkillCD(const CooldownStatus* cooldowns);
  // Shows the given time, or else the skill's full cooldown.
  void ResetSkillCdTime(std::optional<LFloat> seconds = std::nullopt);
  void OnSelfPlayerCastSkill(int32_t skillID);
  bool IsSkillVaild() const { return skillData.skillID != 0; }

 private:
  float GetMaskValue() const;

  engine::Ref<engine::SceneObject> controlTarget_;
  engine::Ref<FillWidget> cdMask_;
  engine::Ref<TextWidget> cdText_;
  engine::Ref<engine::SceneObject> skillReadyFx_;
  engine::Ref<engine::SceneObject> dragScopeObj_;
};

}  // namespace battle
