// Marks the object on which the animations of a state machine sit.
#pragma once

#include "engine/Component.h"

namespace battle {

class AIAnimationStates final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIAnimationStates>& type) { type.Base<Component>(); }
};

}  // namespace battle
