/*
 * Keeps the mask, the seconds and the ready objects of a skill button in line with the time left.
 * Init has to come first, since updates do nothing without a target. ResetSkillCdTime sets the
 * time, and UpdateSkillCD then follows the player's cooldowns until it reaches zero.
 */
#include "lockstep/states/SkillCD.h"

#include <algorithm>

namespace battle {
namespace {

engine::SceneObject* FindPart(engine::SceneObject& button, std::string_view name) {
  engine::Transform* const found = button.GetTransform().FindInTree(name);
  return found ? &found->GetSceneObject() : nullptr;
}

void Show(const engine::Ref<engine::SceneObject>& part, bool shown) {
  if (part) part->SetActive(shown);
}

}  // namespace

void SkillCD::Init(engine::SceneObject& target) {
  // Removes the skill, so skillData has to be filled after Init. cdTime keeps its value.
  skillData = {};
  controlTarget_ = &target;
  const engine::SceneObject* const mask = FindPart(target, "CDMask");
  const engine::SceneObject* const text = FindPart(target, "CDText");
  cdMask_ = mask ? mask->GetComponent<FillWidget>() : nullptr;
  cdText_ = text ? text->GetComponent<TextWidget>() : nullptr;
  skillReadyFx_ = FindPart(target, "ReadyFX");
  dragScopeObj_ = FindPart(target, "DragScope");
  Show(skillReadyFx_, false);
  Show(dragScopeObj_, false);
}

float SkillCD::GetMaskValue() const {
  if (!IsSkillVaild() || cdTime <= LFloat::zero) return 0;
  // Share of the cooldown that is left: 3 of 12 seconds give 0.25, and the mask is then filled to
  // 0.75.
  return std::max(0.0f, cdTime.ToFloat() / skillData.cdTime.ToFloat());
}

void SkillCD::UpdateSkillCD(const CooldownStatus* cooldowns) {
  if (!controlTarget_) return;
  // Once the time is zero the cooldowns are no longer read; a new countdown shows only after
  // cdTime has been set again.
  if (cdTime > LFloat::zero && cooldowns) {
    const auto* const data = cooldowns->GetSkillCooldownDataBySkillID(skillData.skillID);
    if (data) cdTime = data->cdTime;
  }
  if (!cdMask_ || !cdText_) return;

  const float left = GetMaskValue();
  const bool ready = left == 0;
  // Without a skill the mask value is 0 too, which would look ready. Both objects then stay as
  // they are.
  if (!ready || IsSkillVaild()) {
    Show(skillReadyFx_, ready);
    Show(dragScopeObj_, ready);
  }
  cdMask_->GetSceneObject().SetActive(!ready);
  if (ready) return;
  cdMask_->SetFillAmount(1 - left);
  // Halves go to the even number: 2.5 shows 2 and 3.5 shows 4. Below half a second the text is 0
  // while the mask is still visible.
  cdText_->SetText(engine::ToText(engine::RoundHalfEven(cdTime.ToFloat())));
}

void SkillCD::ResetSkillCdTime(std::optional<LFloat> seconds) {
  cdTime = seconds.value_or(IsSkillVaild() ? skillData.cdTime : LFloat::zero);
}

void SkillCD::OnSelfPlayerCastSkill(int32_t skillID) {
  if (skillID == skillData.skillID) ResetSkillCdTime();
}

}  // namespace battle
