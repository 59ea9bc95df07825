// Sets the animator parameters of the current state.
#pragma once

#include <functional>
#include <span>

#include "lockstep/states/AnimatorVariable.h"

namespace battle {

class AnimatorValues {
 public:
  using Write = std::function<void(int32_t id, double value)>;
  // First resets the parameters of the last state, except those with `notResetOnFinish`.
  void Enter(std::span<const AnimatorVariable> values, const Write& write);

 private:
  std::vector<AnimatorVariable> set_;
};

}  // namespace battle
