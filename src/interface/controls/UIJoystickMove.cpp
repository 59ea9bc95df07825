#include "interface/controls/UIJoystickMove.h"

#include "battle/fighters/ports/Battlefield.h"
#include "interface/controls/PlayerController.h"
#include "interface/controls/StickDirection.h"
#include "math/LMathExtension.h"

namespace interface {

using battle::Battlefield;
using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::LVector3;
using battle::Player;

void UIJoystickMove::Describe(engine::TypeBuilder<UIJoystickMove>& type) {
  type.Base<UIJoystick>();
}

void UIJoystickMove::Init() {
  UIJoystick::Init();
  PlayerController::curMoveJoystick = this;
}

void UIJoystickMove::OnMoveStart() {
  Player* const player = Battlefield::current->GetSelfPlayer();
  if (PlayerController::IsLocked() || !player) return;
  player->GetInputManager().OnBattleKey(BattleKeyType::Move, BattleKeyState::KeyDown, {}, {});
}

void UIJoystickMove::OnMove(engine::Vector2 axis) {
  Player* const player = Battlefield::current->GetSelfPlayer();
  if (PlayerController::IsLocked() || !player) return;
  battle::InputManager& input = player->GetInputManager();
  // Press the key for moving now if the player appeared only after the stick was pushed.
  if (!input.IsDirectionArrowDown()) input.OnBattleKey(BattleKeyType::Move, BattleKeyState::KeyDown, {}, {});
  input.moveAxis = axis;
  input.onSelfMoveDir = StickDirection(axis);
  const LVector3 direction = Lockstep::Math::LMathExtension::ToLVector3(input.onSelfMoveDir.Normalized());
  input.MoveDir(player->ContainsStatus(battle::CharacterStatusMask::Confusing) ? -direction : direction);
}

// Stops the player even while the sticks are locked. Otherwise the player would run on after the finger was
// lifted.
void UIJoystickMove::OnMoveEnd(engine::Vector2) {
  Player* const player = Battlefield::current->GetSelfPlayer();
  if (!player) return;
  battle::InputManager& input = player->GetInputManager();
  input.OnBattleKey(BattleKeyType::Move, BattleKeyState::KeyUp, {}, {});
  input.MoveDir(LVector3());
  input.moveAxis = {};
  input.onSelfMoveDir = {};
}

}  // namespace interface
