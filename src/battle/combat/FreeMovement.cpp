/*
 * Lets a fighter walk by the stick within a window of frames and keeps the animation in step.
 * Update moves the fighter, then tells ShowWalk whether it really moved.
 */
#include "battle/combat/FreeMovement.h"

#include "battle/fighters/Player.h"
#include "engine/As.h"
#include "engine/scene/animation/LayeredAnimation.h"

namespace battle::FreeMovement {
namespace {

// Angle from the player's facing to the direction of the stick, in degrees to the right.
float GetWalkAngle(const Player& player) {
  const VTTransform& pose = *player.transform3D();
  const LVector3 wanted = player.GetInputManager().MoveDir().normalized();
  // Rounding can push the product slightly past 1, for which acos gives no number.
  const float cosine = std::clamp(LVector3::Dot(pose.forward(), wanted).ToFloat(), -1.0f, 1.0f);
  const float angle = std::acos(cosine) * 57.29578f;
  // acos gives no sign, so the cross product, measured along the up axis, tells right from left.
  return LVector3::Dot(pose.up(), LVector3::Cross(pose.forward(), wanted)) >= LFloat::zero ? angle : -angle;
}

}  // namespace

void Update(const FreeMove& window, FightableCharacter& fighter, LFloat speed, int32_t curFrame) {
  if (curFrame < window.startFrame) return;
  // From endFrame on, walking is switched off. An endFrame of 0 or less leaves the window open.
  if (window.endFrame > 0 && curFrame >= window.endFrame) return ShowWalk(window, fighter, false);
  const bool moving = fighter.OnFreeMove(window.moveSpeedRatio * speed, window.faceToMoveDir);
  ShowWalk(window, fighter, moving);
}

void ShowWalk(const FreeMove& window, Character& character, bool moving) {
  auto* const animation =
      window.enableAnimController ? character.GetComponent<engine::LayeredAnimation>() : nullptr;
  if (!animation) return;
  // The controller is enabled only for moving; stopping just clears its parameter.
  if (moving) animation->EnableController(window.controllerName, window.controllerLayer);
  engine::ControllerPlayable* const playable = animation->GetControllerPlayable(window.controllerLayer);
  if (!playable) return;
  playable->Set(window.controllerMoveParam, moving);
  const auto* const player = engine::As<Player>(&character);
  if (moving && player) playable->Set("Direction", GetWalkAngle(*player));
}

}  // namespace battle::FreeMovement
