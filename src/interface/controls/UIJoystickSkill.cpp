#include "interface/controls/UIJoystickSkill.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/SkillDataManager.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"
#include "interface/controls/PlayerController.h"
#include "interface/controls/SkillWidgets.h"
#include "math/LMathExtension.h"
#include "view/aim/DrawMeshManager.h"

using battle::AttackScopeType;
using battle::BattleKeyState;
using battle::DrawMeshManager;
using engine::Vector3;

void UIJoystickSkill::Describe(engine::TypeBuilder<UIJoystickSkill>& type) {
  using Self = UIJoystickSkill;
  type.Name("UIJoystickSkill").Base<UIJoystick>().Field("cancleSkillDis", &Self::cancleSkillDis);
  type.Field("doSkillInterval", &Self::doSkillInterval);
}

bool UIJoystickSkill::enableChooseSkillDir() {
  const auto* const settings = battle::GameGlobalSettings::Instance.Get();
  return settings && settings->playerControllerSetting.enableChooseSkillDir;
}

void UIJoystickSkill::Init() {
  UIJoystick::Init();
  AddSkillWidgets(GetSceneObject());
  skillCDData.Init(GetSceneObject());
  PlayerController::curSkillJoystick = this;
}

void UIJoystickSkill::Send(BattleKeyState state) {
  ownerPlayer->GetInputManager().OnBattleKey(battle::BattleKeyType::Skill, state, {}, {});
}

// --- The skill ---

void UIJoystickSkill::ResetPlayerSkill(battle::Player* player) {
  if (!player) return;
  ownerPlayer = player;
  UpdateSkillData();
  GetSceneObject().SetActive(IsSkillVaild());
}

void UIJoystickSkill::UpdateSkillData() {
  ResetAttackScope();
  if (!ownerPlayer) return;
  battle::SkillInitiativeData skill;
  skillCDData.skillData = {};
  if (!battle::SkillDataManager::GetEquippedSkillData(0, ownerPlayer->playerData, skill, false) ||
      !skill.IsValid())
    return;
  skillCDData.skillData = {.skillID = skill.skillID, .skillLevel = skill.level, .cdTime = skill.cdTime};
  skillCDData.ResetSkillCdTime(LFloat::zero);
  const auto* const machine = ownerPlayer->fsm();
  const auto* const state =
      engine::As<battle::AttackStateEx>(machine ? machine->GetStateByName(skill.stateName) : nullptr);
  if (!state) return;
  attackScopeType = state->attackScopeType;
  lineInfos = state->lineInfos;
  lineInfo = state->lineInfo;
  sectorInfo = state->sectorInfo;
  parabolaInfo = state->parabolaInfo;
}

void UIJoystickSkill::ResetAttackScope() {
  attackScopeType = AttackScopeType::None;
  lineInfos.clear();
  needRepaint = true;
  DrawMeshManager::instance().ClearDrawMeshs();
}

void UIJoystickSkill::ResetJoystick() {
  Cancel();
  Rest();
  skillCDData.ResetSkillCdTime(LFloat(-1));
  DrawMeshManager::instance().EndDraw();
  GetSceneObject().SetActive(IsSkillVaild());
}

// --- The finger ---

void UIJoystickSkill::OnPressed(bool pressed) {
  if (!ownerPlayer || !IsSkillVaild() || (pressed && PlayerController::IsLocked())) return;
  if (skillCDData.cdTime > LFloat::zero) return Cancel();
  if (enableChooseSkillDir()) {
    released_ = !pressed;
    UIJoystick::OnPressed(pressed);
    released_ = false;
    return;
  }
  keyDown_ = pressed;
  Send(battle::InputManager::GetBattleKeyState(pressed));
}

void UIJoystickSkill::OnDragged() {
  if (CanAim()) UIJoystick::OnDragged();
}

void UIJoystickSkill::Cancel() {
  Stop();
  // Only a finger that lets go casts.
  if (std::exchange(keyDown_, false) && ownerPlayer) Send(BattleKeyState::KeyNone);
}

void UIJoystickSkill::OnMoveStart() {
  if (!CanAim() || skillCDData.cdTime > LFloat::zero) return;
  timer = curJoystickDis = {};
  isStartShowSkill = true;
  Send(BattleKeyState::KeyDown);
}

void UIJoystickSkill::OnMove(engine::Vector2 axis) {
  if (!CanAim() || !isStartShowSkill) return;
  timer += LFloat(engine::World::Get().GetTime().delta);
  if (timer <= doSkillInterval) return DrawMeshManager::instance().EndDraw();
  curJoystickDis = LFloat(axis.Length());
  if (curJoystickDis < cancleSkillDis) return DrawMeshManager::instance().EndDraw();
  DrawSkill(Vector3{axis.x, 0, axis.y}.Normalized());
}

void UIJoystickSkill::OnMoveEnd(engine::Vector2 axis) {
  DrawMeshManager::instance().EndDraw();
  if (!CanAim() || !isStartShowSkill) return;
  const bool aimed = timer > doSkillInterval;
  timer = {};
  // Only a finger casts; whatever else stops the stick takes the skill back.
  if (!released_ || (aimed && curJoystickDis < cancleSkillDis)) return Send(BattleKeyState::KeyNone);
  const bool hasDirection = aimed && curJoystickDis > cancleSkillDis;
  const Vector3 direction = hasDirection ? Vector3{axis.x, 0, axis.y} : Vector3();
  ownerPlayer->GetInputManager().SkillAxis(Lockstep::Math::LMathExtension::ToLVector3(direction));
  Send(BattleKeyState::KeyUp);
  isStartShowSkill = false;
}

// --- The area on the ground ---

void UIJoystickSkill::DrawSkill(Vector3 direction) {
  DrawMeshManager::instance().StartDraw();
  if (attackScopeType == AttackScopeType::Parabola) {
    DrawMeshManager::instance().DrawParabola(
        {direction, ownerPlayer->GetTransform().GetPosition(), &ownerPlayer->GetTransform()}, parabolaInfo,
        curJoystickDis);
  } else if (needRepaint) {
    BuildShape(direction);
  }
  if (!needRepaint) DrawMeshManager::instance().RotateMeshs(lastDir, direction, ownerPlayer->GetTransform());
}

void UIJoystickSkill::BuildShape(Vector3 direction) {
  DrawMeshManager& shapes = DrawMeshManager::instance();
  battle::MeshDrawData data{direction, ownerPlayer->GetTransform().GetPosition(),
                            &ownerPlayer->GetTransform()};
  if (attackScopeType == AttackScopeType::Sector) {
    shapes.DrawSectorSolid(data, sectorInfo);
  } else if (attackScopeType == AttackScopeType::Line) {
    shapes.DrawRectangleSolid2D(data, lineInfo);
  } else if (attackScopeType == AttackScopeType::MultipleLine && !lineInfos.empty()) {
    for (const battle::LineInfo& line : lineInfos) {
      data.initDir = engine::Quaternion::Euler(line.dirRotation) * direction;
      shapes.DrawRectangleSolid2D(data, line);
    }
  } else {
    return;
  }
  lastDir = direction;
  needRepaint = false;
}

// --- Its life ---

void UIJoystickSkill::OnFrame() {
  if (isValid()) skillCDData.UpdateSkillCD(ownerPlayer ? &ownerPlayer->cooldown : nullptr);
}

void UIJoystickSkill::OnDestroyed() {
  DrawMeshManager::instance().ClearDrawMeshs();
}
