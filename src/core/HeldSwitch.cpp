/*
 * Combines the set flag and the number of holds into one state and passes it to the callback. Each
 * hold shares ownership of that state, so it can end after the switch itself is gone.
 */
#include "core/HeldSwitch.h"

#include "engine/base/Log.h"

namespace core {

HeldSwitch::HeldSwitch(std::function<void(bool on)> apply) {
  state_->apply = std::move(apply);
}

HeldSwitch::~HeldSwitch() {
  // Remaining holds keep the state alive; without a callback their release only counts down.
  state_->apply = nullptr;
}

void HeldSwitch::State::Apply() const {
  if (!apply) return;
  try {
    apply(isSet && holds == 0);
  } catch (const std::exception& error) {
    engine::Log::Error("A switch with several owners does not work: {0}", error.what());
  }
}

void HeldSwitch::Set(bool on) {
  state_->isSet = on;
  state_->Apply();
}

std::shared_ptr<void> HeldSwitch::Hold() {
  if (++state_->holds == 1) state_->Apply();
  // The pointer serves only to run this deleter, which frees nothing and ends the hold.
  return {state_.get(), [state = state_](void*) {
            if (--state->holds == 0) state->Apply();
          }};
}

}  // namespace core
