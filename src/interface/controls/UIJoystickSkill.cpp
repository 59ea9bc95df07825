/*
 * Handles the skill button in one of two ways, chosen by a game setting. Without aiming, press and
 * release go straight on as key events, and `keyDown_` records the held key. With aiming,
 * `OnMoveStart` presses the key, `OnMove` measures time and distance and draws the target area,
 * and `EndAim` decides between casting and giving up; `isStartShowSkill_` records the held key.
 * The shape and the cooldown come from what `UpdateSkillData` stored, so it must run when the
 * skill changes.
 */
#include "interface/controls/UIJoystickSkill.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/SkillDataManager.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"
#include "interface/controls/PlayerController.h"
#include "interface/controls/SkillWidgets.h"
#include "math/LMathExtension.h"
#include "view/aim/DrawMeshManager.h"

namespace interface {

using battle::AttackScopeType;
using battle::BattleKeyState;
using battle::DrawMeshManager;
using engine::Vector3;

void UIJoystickSkill::Describe(engine::TypeBuilder<UIJoystickSkill>& type) {
  using Self = UIJoystickSkill;
  type.Base<UIJoystick>().Fields<&Self::cancleSkillDis, &Self::doSkillInterval>();
}

bool UIJoystickSkill::enableChooseSkillDir() {
  const auto* const settings = battle::GameGlobalSettings::Instance.Get();
  return settings && settings->playerControllerSetting.enableChooseSkillDir;
}

void UIJoystickSkill::Init() {
  UIJoystick::Init();
  AddSkillWidgets(GetSceneObject());
  skillCDData_.Init(GetSceneObject());
  PlayerController::curSkillJoystick = this;
}

// Needs a player. Carries no direction: `EndAim` hands that over separately through `SkillAxis`.
void UIJoystickSkill::Send(BattleKeyState state) {
  ownerPlayer_->GetInputManager().OnBattleKey(battle::BattleKeyType::Skill, state, {}, {});
}

// ---- The skill

void UIJoystickSkill::ResetPlayerSkill(battle::Player* player) {
  if (!player) return;
  ownerPlayer_ = player;
  UpdateSkillData();
  // A dead player who gets new data has no stick before the revival.
  GetSceneObject().SetActive(IsSkillVaild() && !player->isDead);
}

void UIJoystickSkill::UpdateSkillData() {
  ResetAttackScope();
  if (!ownerPlayer_) return;
  battle::SkillInitiativeData skill;
  // Clear this before the lookup, so that a player without a valid skill doesn't keep the last
  // one.
  skillCDData_.skillData = {};
  if (!battle::SkillDataManager::GetEquippedSkillData(0, ownerPlayer_->playerData, skill, false) ||
      !skill.IsValid())
    return;
  skillCDData_.skillData = {.skillID = skill.skillID, .skillLevel = skill.level, .cdTime = skill.cdTime};
  // A rider who is back from a mount still has his cooldowns.
  const auto* const cooldown = ownerPlayer_->cooldown.GetSkillCooldownDataBySkillID(skill.skillID);
  skillCDData_.ResetSkillCdTime(cooldown ? cooldown->cdTime : LFloat::zero);
  const auto* const machine = ownerPlayer_->fsm();
  const auto* const state =
      engine::As<battle::AttackStateEx>(machine ? machine->GetStateByName(skill.stateName) : nullptr);
  // Without an attack state the scope stays `None`, and `BuildShape` draws nothing.
  if (!state) return;
  attackScopeType_ = state->attackScopeType;
  lineInfos_ = state->lineInfos;
  lineInfo_ = state->lineInfo;
  sectorInfo_ = state->sectorInfo;
  parabolaInfo_ = state->parabolaInfo;
}

void UIJoystickSkill::ResetAttackScope() {
  attackScopeType_ = AttackScopeType::None;
  lineInfos_.clear();
  needRepaint_ = true;
  DrawMeshManager::Instance->ClearDrawMeshs();
}

void UIJoystickSkill::ResetJoystick() {
  Cancel();
  Rest();
  skillCDData_.ResetSkillCdTime(LFloat(-1));
  DrawMeshManager::Instance->EndDraw();
  GetSceneObject().SetActive(IsSkillVaild());
}

// ---- The finger

void UIJoystickSkill::OnPressed(bool pressed) {
  if (!ownerPlayer_ || !IsSkillVaild()) return;
  // Decided at the press and kept for its release, so that an ignored press stays ignored even if
  // the lock ends in between.
  if (pressed) isTakenBack_ = PlayerController::IsLocked();
  if (isTakenBack_) return;
  if (IsCoolingDown()) return Cancel();
  if (enableChooseSkillDir()) return pressed ? BeginAim() : EndAim();
  keyDown_ = pressed;
  Send(battle::InputManager::GetBattleKeyState(pressed));
}

void UIJoystickSkill::OnDragged() {
  if (CanAim()) UIJoystick::OnDragged();
}

void UIJoystickSkill::Cancel() {
  Stop();
  // An aimed press leaves here: `Stop` has already let go of its key through `OnMoveEnd`.
  if (!std::exchange(keyDown_, false)) return;
  // Ignore this finger until it presses again: lifting it would cast the skill.
  isTakenBack_ = true;
  if (ownerPlayer_) Send(BattleKeyState::KeyNone);
}

void UIJoystickSkill::BeginAim() {
  timer_ = curJoystickDis_ = {};
  // `wasPushedOut_` is reset here but not in `OnMoveStart`: a finger that passes through the
  // middle must still be able to give up the cast.
  isStartShowSkill_ = wasPushedOut_ = false;
  UIJoystick::OnPressed(true);
}

// Casts the skill, unless the finger has pushed the stick out and is lifted in the middle.
void UIJoystickSkill::EndAim() {
  if (!isStarted()) return;
  // Take the flag before `Stop`, whose `OnMoveEnd` would otherwise send `KeyNone` for a skill that
  // is about to be cast.
  const bool isKeyDown = std::exchange(isStartShowSkill_, false);
  Stop();
  const bool aimed = timer_ > doSkillInterval;
  // Suppose `cancleSkillDis` is 0.3 and the interval has passed. A stick pushed to 0.8 and brought
  // back to 0.1 gives up the skill; one that never got beyond 0.1 casts it. A tap casts too, since
  // it was never pushed out.
  const bool isBack = !isKeyDown || (aimed && curJoystickDis_ < cancleSkillDis);
  if (wasPushedOut_ && isBack) return Send(BattleKeyState::KeyNone);
  // The release alone would be skipped as unchanged after the last cast.
  if (!isKeyDown) Send(BattleKeyState::KeyDown);
  // A short or small push casts without a direction. The axis must be set before `KeyUp`, which
  // casts.
  const Vector3 direction = aimed && curJoystickDis_ > cancleSkillDis ? aim_ : Vector3();
  ownerPlayer_->GetInputManager().SkillAxis(Lockstep::Math::LMathExtension::ToLVector3(direction));
  Send(BattleKeyState::KeyUp);
}

void UIJoystickSkill::OnMoveStart() {
  if (!CanAim() || IsCoolingDown()) return;
  timer_ = curJoystickDis_ = {};
  isStartShowSkill_ = true;
  Send(BattleKeyState::KeyDown);
}

void UIJoystickSkill::OnMove(engine::Vector2 axis) {
  if (!CanAim() || !isStartShowSkill_) return;
  timer_ += LFloat(engine::Service<engine::World>().GetTime().delta);
  const LFloat distance(axis.Length());
  // Noted before the check of the interval, so that a quick push outwards counts as well.
  wasPushedOut_ = wasPushedOut_ || distance >= cancleSkillDis;
  if (timer_ <= doSkillInterval) return DrawMeshManager::Instance->EndDraw();
  curJoystickDis_ = distance;
  aim_ = {axis.x, 0, axis.y};
  if (curJoystickDis_ < cancleSkillDis) return DrawMeshManager::Instance->EndDraw();
  DrawSkill(aim_.Normalized());
}

// Lets go of the key: the finger is back in the very middle, or the stick was stopped.
void UIJoystickSkill::OnMoveEnd(engine::Vector2) {
  DrawMeshManager::Instance->EndDraw();
  if (std::exchange(isStartShowSkill_, false) && CanAim()) Send(BattleKeyState::KeyNone);
}

// ---- The target area on the ground

void UIJoystickSkill::DrawSkill(Vector3 direction) {
  DrawMeshManager::Instance->StartDraw();
  // A parabola depends on how far the stick is pushed, so it is drawn again in each frame. The
  // other shapes are built once and then only turned.
  if (attackScopeType_ == AttackScopeType::Parabola) {
    DrawMeshManager::Instance->DrawParabola(
        {direction, ownerPlayer_->GetTransform().GetPosition(), &ownerPlayer_->GetTransform()}, parabolaInfo_,
        curJoystickDis_);
  } else if (needRepaint_) {
    BuildShape(direction);
  }
  if (!needRepaint_)
    DrawMeshManager::Instance->RotateMeshs(lastDir_, direction, ownerPlayer_->GetTransform());
}

void UIJoystickSkill::BuildShape(Vector3 direction) {
  DrawMeshManager& shapes = *DrawMeshManager::Instance;
  battle::MeshDrawData data{direction, ownerPlayer_->GetTransform().GetPosition(),
                            &ownerPlayer_->GetTransform()};
  if (attackScopeType_ == AttackScopeType::Sector) {
    shapes.DrawSectorSolid(data, sectorInfo_);
  } else if (attackScopeType_ == AttackScopeType::Line) {
    shapes.DrawRectangleSolid2D(data, lineInfo_);
  } else if (attackScopeType_ == AttackScopeType::MultipleLine && !lineInfos_.empty()) {
    // Each line has its own rotation from the aim, so `initDir` changes per line. `lastDir_` below
    // keeps the aim itself, from which later turns are measured.
    for (const battle::LineInfo& line : lineInfos_) {
      data.initDir = engine::Quaternion::Euler(line.dirRotation) * direction;
      shapes.DrawRectangleSolid2D(data, line);
    }
  } else {
    // `needRepaint_` stays true, so `DrawSkill` doesn't rotate a shape that was never built.
    return;
  }
  lastDir_ = direction;
  needRepaint_ = false;
}

// ---- Cooldown and destruction

void UIJoystickSkill::OnFrame() {
  if (isValid()) skillCDData_.UpdateSkillCD(ownerPlayer_ ? &ownerPlayer_->cooldown : nullptr);
}

void UIJoystickSkill::OnDestroyed() {
  // The shared manager holds the meshes, so they don't go away with the stick.
  DrawMeshManager::Instance->ClearDrawMeshs();
}

}  // namespace interface
