// The cooldown on a skill's button: a mask that opens and the seconds left.
#pragma once

#include "engine/SceneObject.h"
#include "lockstep/states/CooldownStatus.h"

namespace battle {

// The widgets it needs; the interface derives its own from these.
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

  LFloat cdTime;            // shown as left
  SkillCooldown skillData;  // of the button; without an id it has no skill

  // Any of the button's parts may be missing.
  void Init(engine::SceneObject& target);
  // Every frame, with the cooldowns of the player on this device, if there is one.
  void UpdateSkillCD(const CooldownStatus* cooldowns);
  // The skill's whole cooldown, unless told.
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
