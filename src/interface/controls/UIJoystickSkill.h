// The button of the player's skill. If the settings allow aiming it is a stick: a drag shows the target area,
// letting go casts the skill, and moving back to the middle cancels it.
#pragma once

#include "battle/combat/AttackStateEx.h"
#include "battle/fighters/Player.h"
#include "interface/controls/UIJoystick.h"
#include "lockstep/states/SkillCD.h"

namespace interface {

class UIJoystickSkill final : public UIJoystick {
 public:
  using LFloat = battle::LFloat;
  static void Describe(engine::TypeBuilder<UIJoystickSkill>& type);

  LFloat cancleSkillDis = LFloat::FromRaw(1000);   // released nearer to the middle, the skill is cancelled
  LFloat doSkillInterval = LFloat::FromRaw(2000);  // a shorter press casts without an aim; seconds

  void ResetPlayerSkill(battle::Player* player);
  void ResetJoystick();
  void OnSelfPlayerCastSkill(int32_t skillID) { skillCDData_.OnSelfPlayerCastSkill(skillID); }
  bool IsSkillVaild() const { return skillCDData_.IsSkillVaild(); }
  // Ends the press without casting the skill.
  void Cancel() override;

  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  void Init() override;
  void OnPressed(bool pressed) override;
  void OnDragged() override;
  void OnMoveStart() override;
  void OnMove(engine::Vector2 axis) override;
  void OnMoveEnd(engine::Vector2 axis) override;

 private:
  static bool enableChooseSkillDir();
  bool CanAim() const { return enableChooseSkillDir() && ownerPlayer_ && IsSkillVaild(); }
  void Send(battle::BattleKeyState state);
  void UpdateSkillData();
  void ResetAttackScope();
  void DrawSkill(engine::Vector3 direction);
  void BuildShape(engine::Vector3 direction);

  engine::Ref<battle::Player> ownerPlayer_;
  battle::SkillCD skillCDData_;
  LFloat timer_;           // seconds since the aim began
  LFloat curJoystickDis_;  // distance of the stick from the middle
  bool isStartShowSkill_ = false;
  bool released_ = false;     // the finger was lifted
  bool keyDown_ = false;      // pressed as a plain button
  bool isTakenBack_ = false;  // the finger is ignored until its next press

  // Copies of the skill's values, which are changed while its target area is drawn.
  battle::AttackScopeType attackScopeType_ = battle::AttackScopeType::None;
  std::vector<battle::LineInfo> lineInfos_;
  battle::LineInfo lineInfo_;
  battle::SectorInfo sectorInfo_;
  battle::ParabolaInfo parabolaInfo_;
  bool needRepaint_ = true;
  engine::Vector3 lastDir_;  // direction of the target area drawn last
};

}  // namespace interface
