// The button of the player's skill. Where designers allow it, it is a stick that aims the skill: pushed out
// it shows the place on the ground, let go it casts, and brought back to the middle it takes the skill back.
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

  LFloat cancleSkillDis = LFloat::FromRaw(1000);   // nearer to the middle it takes the skill back
  LFloat doSkillInterval = LFloat::FromRaw(2000);  // seconds from when on it aims

  void ResetPlayerSkill(battle::Player* player);
  void ResetJoystick();
  void OnSelfPlayerCastSkill(int32_t skillID) { skillCDData_.OnSelfPlayerCastSkill(skillID); }
  bool IsSkillVaild() const { return skillCDData_.IsSkillVaild(); }
  // From outside: the skill isn't cast.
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
  LFloat timer_;           // of the aim
  LFloat curJoystickDis_;  // how far out the stick is
  bool isStartShowSkill_ = false;
  bool released_ = false;     // by the finger
  bool keyDown_ = false;      // as a plain button
  bool isTakenBack_ = false;  // or refused: what the finger does until its next press

  // Copies: the area's build changes them.
  battle::AttackScopeType attackScopeType_ = battle::AttackScopeType::None;
  std::vector<battle::LineInfo> lineInfos_;
  battle::LineInfo lineInfo_;
  battle::SectorInfo sectorInfo_;
  battle::ParabolaInfo parabolaInfo_;
  bool needRepaint_ = true;
  engine::Vector3 lastDir_;  // the area was built for
};

}  // namespace interface
