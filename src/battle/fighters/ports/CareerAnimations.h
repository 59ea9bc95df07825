// Adds the animations of a player's career (character class) to the player's copy of an AI template.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

class CareerAnimations : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CareerAnimations>& type) { type.Base<Component>(); }
  // `loaded` is called once, also when something is missing.
  virtual void Load(int32_t careerID, std::function<void()> loaded) = 0;

 protected:
  CareerAnimations() = default;
};

}  // namespace battle
