// Tells the event bus in the middle of a simulated step. A listener that fails, perhaps on one client alone,
// must not keep the rest of the step from happening.
#pragma once

#include "core/Messenger.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

template <class... A>
void Announce(const engine::Component& by, std::string_view event, const A&... arguments) {
  GuardStep(by, [&] { core::Messenger::Broadcast(event, arguments...); });
}

}  // namespace battle
