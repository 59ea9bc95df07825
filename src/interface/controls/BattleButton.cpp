#include "interface/controls/BattleButton.h"

#include "battle/data/SkillDataManager.h"
#include "engine/ui/input/EventListener.h"
#include "interface/controls/FindPart.h"

using battle::SkillDataManager;
using engine::SceneObject;
using engine::ui::EventListener;

void BattleButton::Setup(battle::Player* player) {
  if (!obj) return;
  targetPlayer = press_.player = player;
  OnSetup();
}

void BattleButton::OnSetup() {
  releaseMask = FindPart<engine::ui::Sprite>(obj.Get(), "ReleaseMask");
  cdText = FindPart<engine::ui::Label>(obj.Get(), "CDText");
  skillReadyFx = CommonExtern::FindChild(obj.Get(), "ReadyFX");
  if (skillReadyFx) skillReadyFx->SetActive(false);
  EventListener::Of(*obj).onPress = {&panel_,
                                     [this](SceneObject*, bool pressed) { OnButtonPressed(pressed); }};
}

void BattleButton::Update() {
  press_.Update();
  if (!obj) return;
  if (obj->IsActiveInHierarchy()) {
    OnUpdate();
  } else if (press_.IsHeld()) {
    OnHidden();
  }
}

void BattleButton::OnButtonPressed(bool pressed) {
  if (!pressed) return press_.Release();
  if (IsAvailable()) press_.Press();
}

// --- The cooldown ---

bool BattleButton::IsAvailable() const {
  return !releaseMask || !releaseMask->GetSceneObject().IsActiveSelf();
}

void BattleButton::UpdateReleaseMask() {
  if (!releaseMask) return;
  const float value = GetReleaseMaskValue();
  releaseMask->GetSceneObject().SetActive(value > 0);
  if (!(value > 0)) return;
  releaseMask->SetFillAmount(value);
  if (cdText) cdText->SetText(engine::ToText(engine::RoundHalfEven(cdTime)));
}

void SkillButton::OnSetup() {
  BattleButton::OnSetup();
  if (battleKey != battle::BattleKeyType::Attack || !targetPlayer) return;
  const auto& player = targetPlayer->playerData;
  SkillDataManager::GetAttackSkillData(skillIndex + 1, player, skillData, false);
  SkillDataManager::GetRunAttackSkillData(skillIndex + 1, player, runSkillData, false);
}

void SkillButton::OnUpdate() {
  UpdateReleaseMask();
  if (cdTime > 0) cdTime -= engine::World::Get().GetTime().delta;
}

float SkillButton::GetReleaseMaskValue() const {
  const float whole = skillData.cdTime.ToFloat();
  return skillData.IsValid() && cdTime > 0 && whole > 0 ? cdTime / whole : 0;
}

void SkillButton::OnCastSkill(int32_t skillID) {
  const auto is = [=](const auto& skill) { return skill.IsValid() && skill.skillID == skillID; };
  if (!targetPlayer || (!is(skillData) && !is(runSkillData))) return;
  if (const auto* cooldown = targetPlayer->cooldown.GetSkillCooldownDataBySkillID(skillID))
    cdTime = cooldown->cdTime.ToFloat();
}
