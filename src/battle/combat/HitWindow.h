// Opens and closes the windows in which attacks can hit, by frames or by seconds.
#pragma once

#include "battle/combat/CharacterAttackController.h"

namespace battle::HitWindow {

void Start(AttackInfo& info, CharacterAttackController& controller);
void Stop(AttackInfo& info, CharacterAttackController& controller);
// For a new entry of the state, which begins at `frame` of the animation. What lies behind that doesn't open.
void Reset(AttackInfo& info, int32_t frame = 0);

// One tick. It begins when `startDue`, is open for a tick at least, and ends when `endDue`. Tells whether it
// began.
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
