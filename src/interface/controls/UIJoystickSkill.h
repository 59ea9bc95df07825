// The button of the player's skill. If the settings allow aiming, the button is a stick: a drag shows the
// target area, and lifting the finger casts the skill. Pushing the stick out and back to the middle first
// cancels the skill.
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

  // Fraction of the stick's radius; a finger that was pushed out this far cancels the skill if it is lifted
  // closer to the middle.
  LFloat cancleSkillDis = LFloat::FromRaw(1000);
  LFloat doSkillInterval = LFloat::FromRaw(2000);  // seconds; a shorter press casts the skill without an aim

  void ResetPlayerSkill(battle::Player* player);
  void ResetJoystick();
  void OnSelfPlayerCastSkill(int32_t skillID) { skillCDData_.OnSelfPlayerCastSkill(skillID); }
  bool IsSkillVaild() const { return skillCDData_.IsSkillVaild(); }
  bool IsCoolingDown() const { return skillCDData_.cdTime > LFloat::zero; }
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
  void BeginAim();
  void EndAim();
  bool CanAim() const { return enableChooseSkillDir() && ownerPlayer_ && IsSkillVaild(); }
  void Send(battle::BattleKeyState state);
  void UpdateSkillData();
  void ResetAttackScope();
  void DrawSkill(engine::Vector3 direction);
  void BuildShape(engine::Vector3 direction);

  engine::Ref<battle::Player> ownerPlayer_;
  battle::SkillCD skillCDData_;
  LFloat timer_;                   // seconds since the finger began to aim
  LFloat curJoystickDis_;          // distance of the thumb from the stick's middle, from 0 to 1
  engine::Vector3 aim_;            // direction of the thumb from there
  bool isStartShowSkill_ = false;  // the key of an aimed skill is pressed
  bool wasPushedOut_ = false;      // this finger has pushed the stick out by `cancleSkillDis`
  bool keyDown_ = false;           // a skill that can't be aimed has its key pressed
  // Ignore the finger until its next press; set if the skill is cancelled or the sticks are locked.
  bool isTakenBack_ = false;

  // Copies of the skill's values for drawing the target area. Drawing changes them.
  battle::AttackScopeType attackScopeType_ = battle::AttackScopeType::None;
  std::vector<battle::LineInfo> lineInfos_;
  battle::LineInfo lineInfo_;
  battle::SectorInfo sectorInfo_;
  battle::ParabolaInfo parabolaInfo_;
  bool needRepaint_ = true;
  engine::Vector3 lastDir_;  // direction in which the target area was drawn last
};

}  // namespace interface
