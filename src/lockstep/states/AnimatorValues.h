// The parameters that a state sets on the animator of its object while it is shown.
#pragma once

#include <functional>
#include <span>

#include "lockstep/states/AnimatorVariable.h"

namespace battle {

class AnimatorValues {
 public:
  using Write = std::function<void(int32_t id, double value)>;
  // Takes back what the last state set, unless that is meant to stay.
  void Enter(std::span<const AnimatorVariable> values, const Write& write);

 private:
  std::vector<AnimatorVariable> set_;
};

}  // namespace battle
