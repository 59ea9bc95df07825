// The parameters that a state sets on an animator while it is shown.
#pragma once

#include <span>

#include "engine/stage/animation/Animator.h"
#include "lockstep/states/AnimatorVariable.h"

namespace battle {

class AnimatorValues {
 public:
  // Takes back what the last state set, unless that is meant to stay.
  void Enter(engine::Animator& animator, std::span<const AnimatorVariable> values);

 private:
  std::vector<AnimatorVariable> set_;
};

}  // namespace battle
