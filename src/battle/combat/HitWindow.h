// Opens and closes the windows in which attacks can hit, by frames or by seconds.
#pragma once

#include "battle/combat/CharacterAttackController.h"
#include "battle/data/AttackInfo.h"

namespace battle::HitWindow {

void Start(AttackInfo& info, CharacterAttackController& controller);
void Stop(AttackInfo& info, CharacterAttackController& controller);
// Prepares the window for a new entry of its state, which begins at `frame` of the animation. A window may
// open several times (`maxLoopTimes`); openings that would end before `frame` are left out.
void Reset(AttackInfo& info, int32_t frame = 0);

// Runs one tick. Opens the window when `startDue`, after calling `begin`, and closes it when `endDue`, but
// never in the tick that opened it. Returns whether the window's end has passed in this tick, also for a
// window that never opened.
template <class Begin>
bool Step(AttackInfo& info, CharacterAttackController& controller, bool startDue, bool endDue, Begin begin) {
  if (info.endsNextTick) {
    Stop(info, controller);
    return true;
  }
  const bool wasOpen = info.executing;
  if (startDue) {
    begin();
    Start(info, controller);
  }
  if (!endDue) return false;
  if (startDue && !wasOpen) {
    info.endsNextTick = true;
    return false;
  }
  Stop(info, controller);
  return true;
}

}  // namespace battle::HitWindow
