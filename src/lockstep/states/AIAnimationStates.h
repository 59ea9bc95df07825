// Marks the scene object that holds a state machine's animations.
#pragma once

#include "engine/Component.h"

namespace battle {

class AIAnimationStates final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIAnimationStates>& type) { type.Base<Component>(); }
};

}  // namespace battle
