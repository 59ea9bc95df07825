// An animation's last frame is the first one of its next pass, so what is to happen in some frame of each
// pass looks at all passes that a tick touches.
#pragma once

#include <algorithm>

#include "lockstep/states/AnimationBasedState.h"

namespace battle {

// Calls with the frame at which each of them begins, in order.
template <class Call>
void ForEachPass(const AnimationBasedState& state, Call call) {
  const int32_t length = state.totalAnimFrame;
  const int32_t first = length > 0 ? std::max(state.prevAnimFrame, 0) / length : 0;
  const int32_t last = length > 0 ? state.curAnimFrame / length : 0;
  for (int32_t pass = first; pass <= last; ++pass) call(pass * length);
}

}  // namespace battle
