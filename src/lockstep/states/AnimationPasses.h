// Repetitions of a looping animation. The last frame of one is the first of the next, so a tick can belong to
// two: events that occur in every repetition have to check both.
#pragma once

#include <algorithm>

#include "lockstep/states/AnimationBasedState.h"

namespace battle {

// Calls `call` with the first frame of each repetition that this tick touches, in order.
template <class Call>
void ForEachPass(const AnimationBasedState& state, Call call) {
  const int32_t length = state.totalAnimFrame;
  const int32_t first = length > 0 ? std::max(state.prevAnimFrame, 0) / length : 0;
  const int32_t last = length > 0 ? state.curAnimFrame / length : 0;
  for (int32_t pass = first; pass <= last; ++pass) call(pass * length);
}

}  // namespace battle
