/*
 * Runs one more hit window, `dragonBaseAttack`, beside the attack of the base class. Init resets
 * it, DoAction starts and ends it by animation frame, and UndoAttack stops it. Each override calls
 * its base version first.
 */
#include "battle/combat/states/AttackStateDragon.h"

#include "battle/combat/HitWindow.h"
#include "battle/fighters/Player.h"

namespace battle {

void AttackStateDragon::Describe(engine::TypeBuilder<AttackStateDragon>& type) {
  type.Base<AttackStateEx>();
  type.Fields<&AttackStateDragon::dragonBaseAttack>();
}

void AttackStateDragon::Init(AIBehaviors& fsm, const InitParam* param) {
  AttackStateEx::Init(fsm, param);
  if (!IsAttacking()) return;
  HitWindow::Reset(dragonBaseAttack, curAnimFrame);
  dragonBaseAttack.stateName = name;
}

bool AttackStateDragon::PreAction(AIBehaviors& fsm) {
  return AttackStateEx::PreAction(fsm) && player;
}

void AttackStateDragon::DoAction(AIBehaviors& fsm) {
  AttackStateEx::DoAction(fsm);
  if (IsStepOver() || !attackController) return;
  AttackInfo& window = dragonBaseAttack;
  const bool startDue = window.begunTimes == 0 && IsFrameJustMatched(window.startFrame);
  // An end is due only for a real span: frames 10 to 20 give one at 20, while 10 to 10 or 10 to 0
  // give none.
  const bool endDue = window.startFrame < window.endFrame && IsFrameJustMatched(window.endFrame);
  HitWindow::Step(window, *attackController, startDue, endDue, [&] { player->OnAttack(); });
}

void AttackStateDragon::UndoAttack() {
  AttackStateEx::UndoAttack();
  if (attackController) HitWindow::Stop(dragonBaseAttack, *attackController);
}

}  // namespace battle
