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
// never in the tick that opened it.
template <class Begin>
void Step(AttackInfo& info, CharacterAttackController& controller, bool startDue, bool endDue, Begin begin) {
  if (info.endsNextTick) {
    Stop(info, controller);
    return;
  }
  const bool wasOpen = info.executing;
  if (startDue) {
    begin();
    Start(info, controller);
  }
  if (!endDue) return;
  if (wasOpen || !startDue) {
    Stop(info, controller);
  } else {
    info.endsNextTick = true;
  }
}

}  // namespace battle::HitWindow
