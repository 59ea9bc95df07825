/*
 * Keeps `executing` in step with the controller: repeated calls of Start or Stop begin or end an
 * attack just once.
 */
#include "battle/combat/HitWindow.h"

namespace battle::HitWindow {

void Start(AttackInfo& info, CharacterAttackController& controller) {
  if (info.executing) return;
  if (controller.transform3D()) info.characterPosOnStart = controller.transform3D()->position();
  controller.BeginAttack(info);
  info.executing = true;
}

void Stop(AttackInfo& info, CharacterAttackController& controller) {
  info.endsNextTick = false;
  if (!std::exchange(info.executing, false)) return;
  controller.EndAttack(info);
}

void Reset(AttackInfo& info, int32_t frame) {
  info.loopedTimes = 0;
  info.begunTimes = 0;
  info.executing = false;
  info.endsNextTick = false;
  if (info.startFrame >= info.endFrame) return;
  const int32_t lastRound = info.loopIntervalFrame > 0 ? std::max(info.maxLoopTimes, 0) : 0;
  // With endFrame 10, an interval of 20 and maxLoopTimes 2, entering at frame 35 skips the
  // openings that end at 10 and 30, so both counters become 2.
  while (info.begunTimes <= lastRound && info.endFrame + info.begunTimes * info.loopIntervalFrame <= frame) {
    info.loopedTimes = std::min(++info.begunTimes, lastRound);
  }
}

}  // namespace battle::HitWindow
