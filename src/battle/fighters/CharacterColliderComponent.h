// Index and name of an additional collider on a character's model.
#pragma once

#include "engine/Component.h"

namespace battle {

class CharacterColliderComponent final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CharacterColliderComponent>& type) { type.Base<Component>(); }
  int32_t ColliderIndex = 0;
  std::string ColliderName;
};

}  // namespace battle
