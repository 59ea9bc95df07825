/*
 * Runs the buttons of the battle: it passes presses on to press_ and draws the cooldown over the
 * button. Setup must come first, as it stores the player and has OnSetup find the parts; then
 * Update is due each frame. In a SkillButton, OnCastSkill starts cdTime, OnUpdate counts it down,
 * and the release mask shows the rest. The mask is more than display, since IsAvailable refuses
 * presses while it is active.
 */
#include "interface/controls/BattleButton.h"

#include "battle/data/SkillDataManager.h"
#include "engine/ui/input/EventListener.h"
#include "interface/controls/FindPart.h"

namespace interface {

using battle::SkillDataManager;
using engine::SceneObject;
using engine::ui::EventListener;

void BattleButton::Setup(battle::Player* player) {
  if (!obj) return;
  targetPlayer = press_.player = player;
  OnSetup();
}

void BattleButton::OnSetup() {
  releaseMask_ = FindPart<engine::ui::Sprite>(obj.Get(), "ReleaseMask");
  cdText_ = FindPart<engine::ui::Label>(obj.Get(), "CDText");
  skillReadyFx_ = CommonExtern::FindChild(obj.Get(), "ReadyFX");
  if (skillReadyFx_) skillReadyFx_->SetActive(false);
  // The handler captures this, so the button must stay at its address as long as the listener can
  // call it.
  EventListener::Of(*obj).onPress = {&panel_,
                                     [this](SceneObject*, bool pressed) { OnButtonPressed(pressed); }};
}

void BattleButton::Update() {
  press_.Update();
  if (!obj) return;
  if (obj->IsActiveInHierarchy()) {
    OnUpdate();
  } else if (press_.IsHeld()) {
    // A button hidden while held gets no OnUpdate, so the held press is dealt with here.
    OnHidden();
  }
}

void BattleButton::OnButtonPressed(bool pressed) {
  // A release passes even if the mask has appeared since the press; otherwise the button would
  // stay held.
  if (!pressed) return press_.Release();
  if (IsAvailable()) press_.Press();
}

// ---- The cooldown

bool BattleButton::IsAvailable() const {
  // A button without a mask is always available.
  return !releaseMask_ || !releaseMask_->GetSceneObject().IsActiveSelf();
}

void BattleButton::UpdateReleaseMask() {
  if (!releaseMask_) return;
  const float value = GetReleaseMaskValue();
  releaseMask_->GetSceneObject().SetActive(value > 0);
  if (!(value > 0)) return;
  releaseMask_->SetFillAmount(value);
  // Halves go to the even number, so 2.5 shows as 2, and the last half second shows 0.
  if (cdText_) cdText_->SetText(engine::ToText(engine::RoundHalfEven(cdTime)));
}

void SkillButton::OnSetup() {
  BattleButton::OnSetup();
  if (battleKey != battle::BattleKeyType::Attack || !targetPlayer) return;
  const auto& player = targetPlayer->playerData;
  SkillDataManager::GetAttackSkillData(skillIndex_ + 1, player, skillData_, false);
  SkillDataManager::GetRunAttackSkillData(skillIndex_ + 1, player, runSkillData_, false);
}

void SkillButton::OnUpdate() {
  // Drawn before the countdown, so a new cooldown is first shown in full.
  UpdateReleaseMask();
  if (cdTime > 0) cdTime -= engine::Service<engine::World>().GetTime().delta;
}

float SkillButton::GetReleaseMaskValue() const {
  const float whole = skillData_.cdTime.ToFloat();
  // With 3 of 12 seconds left the mask covers 0.25. Invalid data or a whole of 0 gives no mask and
  // avoids a division by zero.
  return skillData_.IsValid() && cdTime > 0 && whole > 0 ? cdTime / whole : 0;
}

void SkillButton::OnCastSkill(int32_t skillID) {
  // The button answers to both its normal skill and the one used while running. Without cooldown
  // data for the skill, cdTime stays as it is.
  const auto is = [=](const auto& skill) { return skill.IsValid() && skill.skillID == skillID; };
  if (!targetPlayer || (!is(skillData_) && !is(runSkillData_))) return;
  if (const auto* cooldown = targetPlayer->cooldown.GetSkillCooldownDataBySkillID(skillID))
    cdTime = cooldown->cdTime.ToFloat();
}

}  // namespace interface
