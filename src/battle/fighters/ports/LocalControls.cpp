/*
 * Keeps the lock behind `Hold` in one switch that all callers share.
 */
#include "battle/fighters/ports/LocalControls.h"

#include "core/HeldSwitch.h"

namespace battle {

static core::HeldSwitch& GetSwitch() {
  static core::HeldSwitch controls([](bool on) {
    // Looks up `current` at each change, since it may be null or replaced.
    if (!on && LocalControls::current) LocalControls::current->Stop();
  });
  return controls;
}

std::shared_ptr<void> LocalControls::Hold() {
  return GetSwitch().Hold();
}

bool LocalControls::AreHeld() {
  return GetSwitch().IsHeld();
}

}  // namespace battle
