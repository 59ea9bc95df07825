// The length of a simulated step.
#pragma once

#include "math/LFloat.h"

namespace battle {

using Lockstep::Math::LFloat;

inline constexpr LFloat kTick = LFloat::FromRaw(500);
// Animation frames count in steps: so many a second.
inline constexpr LFloat kFrameRate = LFloat::one / kTick;

}  // namespace battle
