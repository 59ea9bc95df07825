// The length of a simulated step.
#pragma once

#include "math/LFloat.h"

namespace battle {

using Lockstep::Math::LFloat;

inline constexpr LFloat kTick = LFloat::FromRaw(500);
// Ticks per second; animation frames are counted in ticks.
inline constexpr LFloat kFrameRate = LFloat::one / kTick;

}  // namespace battle
