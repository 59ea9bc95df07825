// The button of the player's skill. Where designers allow it, it is a stick that aims the skill: pushed out
// it shows the place on the ground, let go it casts, and brought back to the middle it takes the skill back.
#pragma once

#include "battle/combat/AttackStateEx.h"
#include "battle/fighters/Player.h"
#include "interface/controls/UIJoystick.h"
#include "lockstep/states/SkillCD.h"

class UIJoystickSkill final : public UIJoystick {
 public:
  using LFloat = battle::LFloat;
  static void Describe(engine::TypeBuilder<UIJoystickSkill>& type);

  LFloat cancleSkillDis = LFloat::FromRaw(1000);   // nearer to the middle it takes the skill back
  LFloat doSkillInterval = LFloat::FromRaw(2000);  // seconds from when on it aims

  void ResetPlayerSkill(battle::Player* player);
  void ResetJoystick();
  void OnSelfPlayerCastSkill(int32_t skillID) { skillCDData.OnSelfPlayerCastSkill(skillID); }
  bool IsSkillVaild() const { return skillCDData.IsSkillVaild(); }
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
  bool CanAim() const { return enableChooseSkillDir() && ownerPlayer && IsSkillVaild(); }
  void Send(battle::BattleKeyState state);
  void UpdateSkillData();
  void ResetAttackScope();
  void DrawSkill(engine::Vector3 direction);
  void BuildShape(engine::Vector3 direction);

  engine::Ref<battle::Player> ownerPlayer;
  battle::SkillCD skillCDData;
  LFloat timer;           // of the aim
  LFloat curJoystickDis;  // how far out the stick is
  bool isStartShowSkill = false;
  bool released_ = false;  // by the finger
  bool keyDown_ = false;   // as a plain button

  // Copies: the area's build changes them.
  battle::AttackScopeType attackScopeType = battle::AttackScopeType::None;
  std::vector<battle::LineInfo> lineInfos;
  battle::LineInfo lineInfo;
  battle::SectorInfo sectorInfo;
  battle::ParabolaInfo parabolaInfo;
  bool needRepaint = true;
  engine::Vector3 lastDir;  // the area was built for
};
