// Delays for displays and sounds that follow the course of a match. They count simulated time, so that a
// client that catches up shows what it has missed in the right order.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

// Calls `action` once, after `seconds` of the match; immediately for 0. Without a running match, real time
// counts. Does nothing once `owner` is destroyed.
void AfterMatchTime(engine::Component& owner, float seconds, std::function<void()> action);

}  // namespace battle
